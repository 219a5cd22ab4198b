import { StyleSheet, View } from 'react-native'
import { withAlpha } from '@/design/color'
import { gradient } from '@/design/gradient'
import { useFullBleed } from '../kit/column'
import { useExtraBottomInset } from '../kit/dock-places'

type Props = {
  /** Distance of the floating dock from the bottom of the screen in the design. */
  bottom: number
  height: number
  /** The page's background colour. */
  color: string
}

/** Fades the page out behind its dock, so that it doesn't show below the round corners. */
export function PageEndFade({ bottom, height, color }: Props) {
  const top = bottom + useExtraBottomInset() + height
  const edge = Math.round((50 * height) / top)
  const fade = gradient(`linear-gradient(180deg, ${withAlpha(color, 0)}, ${color} ${edge}%)`)
  return <View style={[styles.end, useFullBleed(), { height: top }, fade]} />
}

const styles = StyleSheet.create({
  end: { position: 'absolute', bottom: 0, pointerEvents: 'none' },
})
