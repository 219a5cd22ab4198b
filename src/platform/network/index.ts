import { addNetworkStateListener, getNetworkStateAsync, NetworkStateType } from 'expo-network'
import type { Network } from './types'

const { ETHERNET, NONE, UNKNOWN, WIFI } = NetworkStateType

export const network: Network = {
  async onWifi() {
    const { type = UNKNOWN } = await getNetworkStateAsync()
    if (type === NONE || type === UNKNOWN) return null
    return type === WIFI || type === ETHERNET
  },
  onReturn(listener) {
    let wasOnline: boolean | undefined
    getNetworkStateAsync().then(
      state => {
        wasOnline ??= state.isConnected
      },
      () => {},
    )
    // Told also when only the strength of the signal changes.
    const subscription = addNetworkStateListener(({ isConnected }) => {
      if (isConnected && wasOnline === false) listener()
      wasOnline = isConnected
    })
    return () => subscription.remove()
  },
}
