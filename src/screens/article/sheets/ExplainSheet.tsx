import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { layout } from '@/design/tokens'
import { SpeechPointPanel, SpeechPointRow } from '@/player/parts/point-panel'
import { SpeechStyle } from '@/player/parts/SpeechStyle'
import { KNOWN_TIP, STYLE_TIP } from '@/player/texts'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { StackedFlow } from '@/ui/kit/StackedFlow'
import { IconButton } from '@/ui/kit/top-bar'
import type { SpeechPoint, SpeechStyleSummary } from '@/ui/transcript/points'
import type { ShownLine } from './LineMenu'

type Props = {
  line: ShownLine
  points: readonly SpeechPoint[]
  style: SpeechStyleSummary
  /** Which of the points the user knows. */
  known: readonly boolean[]
  /** The index of the unfolded point. */
  expanded: number | null
  onExpand: (point: number | null) => void
  onKnown: (point: number) => void
  /** Absent where the design has the answer. */
  onReport?: (point: number) => void
  reported?: (point: number) => boolean
  onClose: () => void
}

/** A line with how it speaks, and with what is colloquial about it. */
export function ExplainSheet(props: Props) {
  const { line, points, style, onClose } = props
  const { height } = useWindowDimensions()
  return (
    <BottomSheet
      contentStyle={{ height: Math.max(0, height - TOP) }}
      accessibilityLabel={`第 ${line.no} 句的讲解`}
      scrimTap={{ k: 'explain.scrim', onPress: onClose }}
    >
      <View style={styles.head}>
        <TaText wrap="nowrap" style={{ ...typo.num12b, color: 'text3' }}>
          {line.no}
        </TaText>
        <IconButton
          icon="closeSmall"
          tap={{ k: 'explain.close', label: '收起讲解', onPress: onClose }}
        />
      </View>
      <ScrollView showsVerticalScrollIndicator={false} style={styles.body}>
        <View style={styles.line}>
          <StackedFlow scale="article" tokens={line.tokens} />
          {line.zh !== undefined && (
            <TaText raw style={{ ...typo.zhLine, color: 'text2' }}>
              {line.zh}
            </TaText>
          )}
        </View>
        <SpeechStyle {...style} help={{ tip: STYLE_TIP, tap: { k: 'style.help' } }} />
        {points.length > 0 && <Points {...props} />}
      </ScrollView>
    </BottomSheet>
  )
}

function Points(props: Props) {
  const { points, known, expanded, onExpand, onKnown, onReport, reported } = props
  return (
    <SpeechPointPanel count={points.length}>
      {points.map((point, i) => {
        const isReported = reported?.(i) ?? false
        const report = { drawn: true, disabled: isReported, onPress: () => onReport?.(i) }
        return (
          <SpeechPointRow
            key={point.n}
            data={point}
            mode={i === expanded ? 'expanded' : 'collapsed'}
            tap={{ onPress: () => onExpand(i) }}
            collapseTap={{ k: 'point.collapse', onPress: () => onExpand(null) }}
            known={{
              on: known[i] ?? false,
              tap: { k: 'known', onPress: () => onKnown(i) },
              help: { tip: `${KNOWN_TIP}。`, tap: { k: 'known.help' } },
            }}
            reportTap={{ k: 'report', ...(onReport && report) }}
            reported={isReported}
            divider={i < points.length - 1}
          />
        )
      })}
    </SpeechPointPanel>
  )
}

/** The page stays visible above it. */
const TOP = 162

const styles = StyleSheet.create({
  /** Begins beside the grabber. */
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: 44,
    marginTop: -8,
    paddingLeft: layout.pageX,
    paddingRight: 8,
  },
  body: { flex: 1 },
  line: { gap: 8, paddingTop: 8, paddingHorizontal: layout.pageX, paddingBottom: 12 },
})
