import { Platform } from 'react-native'
import type { Device } from './types'

export const device: Device = {
  name: Platform.OS === 'android' ? Platform.constants.Model : '',
}
