import { getNetworkStateAsync, NetworkStateType } from 'expo-network'
import type { Network } from './types'

const { ETHERNET, NONE, UNKNOWN, WIFI } = NetworkStateType

export const network: Network = {
  async onWifi() {
    const { type = UNKNOWN } = await getNetworkStateAsync()
    if (type === NONE || type === UNKNOWN) return null
    return type === WIFI || type === ETHERNET
  },
}
