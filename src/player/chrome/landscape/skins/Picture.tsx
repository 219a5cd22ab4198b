import { Image } from 'expo-image'
import { StyleSheet } from 'react-native'

type Props = { source: number; style?: object }

/** A picture stretched to its box, whatever the window's shape. */
export const Picture = ({ source, style = StyleSheet.absoluteFill }: Props) => (
  <Image source={source} contentFit="fill" style={style} aria-hidden />
)
