import { StyleSheet, View } from 'react-native'
import { withAlpha } from '@/design/color'
import { gradient } from '@/design/gradient'

type Props = {
  /** Of the dock that floats over the page, from the bottom of the screen. */
  bottom: number
  height: number
  /** The colour of the page. */
  color: string
}

/** Ends a page behind its dock, so that nothing of it is left over below. */
export function PageEnd({ bottom, height, color }: Props) {
  const end = bottom + height / 2
  const edge = Math.round((100 * (end - bottom)) / end)
  const fade = gradient(`linear-gradient(180deg, ${withAlpha(color, 0)}, ${color} ${edge}%)`)
  return <View style={[styles.end, { height: end }, fade]} />
}

const styles = StyleSheet.create({
  end: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none' },
})
