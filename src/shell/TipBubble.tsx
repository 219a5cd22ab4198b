import { useState } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { layout, shadow } from '@/design/tokens'
import { Tap } from '@/nav/tap'
import { type TipState, useTip } from '@/nav/tip-store'
import { useBackPress } from '@/ui/kit/back-press'
import { useSideInset } from '@/ui/kit/column'
import { useExtraBottomInset } from '@/ui/kit/dock-places'
import { tipPlace } from './tip-place'

/** Shows the explanation of a tapped control. */
export function TipBubble() {
  const { tip, close } = useTip()
  return tip && <Bubble {...tip} close={close} />
}

type Props = NonNullable<TipState['tip']> & Pick<TipState, 'close'>

function Bubble({ text, anchor, close }: Props) {
  const { c } = useTheme()
  const [height, setHeight] = useState(0)
  const window = useWindowDimensions()
  const available = { width: window.width, height: window.height - useExtraBottomInset() }
  const place = tipPlace(anchor, height, available, layout.pageX + useSideInset())
  useBackPress(close)
  return (
    <View style={styles.layer}>
      <Tap
        chromeID="tip.backdrop"
        chromeLabel="收起说明"
        onPress={close}
        style={StyleSheet.absoluteFill}
      />
      <View
        testID="tip.bubble"
        role="alert"
        aria-live="polite"
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        style={[styles.bubble, place, { backgroundColor: c.elevated, borderColor: c.track }]}
      >
        <TaText style={{ ...typo.aside, color: 'text' }}>{text}</TaText>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  bubble: {
    position: 'absolute',
    paddingVertical: 12,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: 14,
    boxShadow: shadow.popover,
  },
})
