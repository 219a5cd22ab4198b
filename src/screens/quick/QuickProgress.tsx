import { StyleSheet, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { stepDescription, stepLabel } from './quick-labels'

type Props = {
  count: number
  current: number
  tap?: ControlTapProps
}

/** A bar for each point of the round. */
export function QuickProgress({ count, current, tap }: Props) {
  const { c } = useTheme()
  const description = stepDescription(current, count)
  const label = useAccessibilityLabel(description)
  const bars = Array.from({ length: count }, (_, index) => {
    const color = index < current ? c.meterOffText : index === current ? c.text : c.track
    return (
      <View
        key={index.toString()}
        style={[styles.bar, index === current && styles.current, { backgroundColor: color }]}
      />
    )
  })
  const content = (
    <>
      <View style={[styles.bars, count <= MAX_APART && styles.apart]}>{bars}</View>
      <TaText wrap="nowrap" style={{ family: 'mono', size: 11, weight: 400, color: 'text2' }}>
        {stepLabel(current, count)}
      </TaText>
    </>
  )
  return tap ? (
    <Tap {...tap} label={`${description}，点开看这次刷的`} style={styles.row}>
      {content}
    </Tap>
  ) : (
    <View
      accessible
      role="progressbar"
      aria-label={label}
      aria-valuemin={1}
      aria-valuenow={current + 1}
      aria-valuemax={count}
      style={styles.row}
    >
      {content}
    </View>
  )
}

/** With more bars than this, gaps would leave no width for the bars. */
const MAX_APART = 40

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: layout.hit,
    marginVertical: -8,
    marginHorizontal: 16,
  },
  bars: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  apart: { gap: 4 },
  bar: { flex: 1, height: 4, borderRadius: 2 },
  current: { height: 8, minWidth: 4, borderRadius: 4 },
})
