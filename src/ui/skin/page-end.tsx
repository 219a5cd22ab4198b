import { StyleSheet, View } from 'react-native'
import { withAlpha } from '@/design/color'
import { gradient } from '@/design/gradient'
import { useWindowWide } from '../kit/column'
import { useFootLift } from '../kit/dock-places'

type Props = {
  /** Of the dock that floats over the page, from the bottom of the screen, as designed. */
  bottom: number
  height: number
  /** The colour of the page. */
  color: string
}

/** Ends a page behind its dock, before the round corners below would show what is left of it. */
export function PageEnd({ bottom, height, color }: Props) {
  const top = bottom + useFootLift() + height
  const edge = Math.round((50 * height) / top)
  const fade = gradient(`linear-gradient(180deg, ${withAlpha(color, 0)}, ${color} ${edge}%)`)
  return <View style={[styles.end, useWindowWide(), { height: top }, fade]} />
}

const styles = StyleSheet.create({
  end: { position: 'absolute', bottom: 0, pointerEvents: 'none' },
})
