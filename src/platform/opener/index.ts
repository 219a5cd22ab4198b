import { Linking } from 'react-native'
import { isMailAddress, isWebAddress, type Opener } from './types'

export const opener: Opener = {
  async open(address) {
    if (!isWebAddress(address) && !isMailAddress(address)) return false
    return Linking.openURL(address).then(
      () => true,
      () => false,
    )
  },
}
