import {
  addNetworkStateListener,
  getNetworkStateAsync,
  type NetworkState,
  NetworkStateType,
} from 'expo-network'
import type { Network } from './types'

const { ETHERNET, NONE, UNKNOWN, WIFI } = NetworkStateType

function isOnWifi({ type = UNKNOWN }: NetworkState): boolean | null {
  if (type === NONE || type === UNKNOWN) return null
  return type === WIFI || type === ETHERNET
}

export const network: Network = {
  onWifi: async () => isOnWifi(await getNetworkStateAsync()),
  isOffline: async () => (await getNetworkStateAsync()).isConnected === false,
  onReturn(listener) {
    let last: NetworkState | undefined
    getNetworkStateAsync().then(
      state => {
        last ??= state
      },
      () => {},
    )
    // Also called when only the signal strength changes.
    const subscription = addNetworkStateListener(state => {
      const wasOffline = last?.isConnected === false
      const wasMobile = last !== undefined && isOnWifi(last) === false
      last = state
      if (state.isConnected && (wasOffline || (wasMobile && isOnWifi(state)))) listener()
    })
    return () => subscription.remove()
  },
}
