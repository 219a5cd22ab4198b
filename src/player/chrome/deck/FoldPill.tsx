import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { Tap, type TapProps } from '@/nav/tap'
import { useExtraBottomInset } from '@/ui/kit/dock-places'

type Props = {
  /** Distance from the bottom of the screen, in design pixels. */
  bottom: number
  tap: TapProps
}

/** Collapses the transcript back into the deck. */
export function FoldPill({ tap, ...place }: Props) {
  const { c } = useTheme()
  const bottom = place.bottom + useExtraBottomInset()
  return (
    <View style={[styles.row, { bottom }]}>
      <Tap {...tap} hitSlop={SLOP}>
        <View style={[styles.pill, { backgroundColor: c.text }]}>
          <Icon name="chevronDown" size={15} color="bg" rotate={180} />
          <TaText wrap="nowrap" style={{ family: 'cn', size: 14, weight: 600, color: 'bg' }}>
            收起
          </TaText>
        </View>
      </Tap>
    </View>
  )
}

const SLOP = { top: 3, bottom: 3 }

const styles = StyleSheet.create({
  row: {
    position: 'absolute',
    left: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 38,
    paddingLeft: 14,
    paddingRight: 18,
    borderRadius: 19,
  },
})
