import { PixelRatio } from 'react-native'

/** Returns the number of device pixels per design pixel. */
export const dsf = () => PixelRatio.get()
