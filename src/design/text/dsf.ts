import { PixelRatio } from 'react-native'

/** How many device pixels a design pixel has. */
export const dsf = () => PixelRatio.get()
