import { type Ref, useRef } from 'react'
import { Platform, StyleSheet, useWindowDimensions, View, type ViewProps } from 'react-native'
import { useHasLongWords, useSpoken } from '@/core/ui-lang/ui-lang'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import type { TypoSpec } from '@/design/text/typo'
import type { ColorToken } from '@/design/theme'
import type { ControlTapProps } from '@/nav/tap'
import { showTip } from '@/nav/tip-store'
import { Shrink } from './shrink'

/** One choice of a segmented control. */
export type SegmentOption = {
  label: string
  tap: ControlTapProps
  /** Shown when it is above 0. */
  count?: number
  where?: Where
}

/** Where the data of a segment lives. */
export type Where = { icon: IconName; label: string; tip: string }

/** The tap of a segment, whose long press explains the mark in it as well. */
export function useSegmentTap({ where, tap }: SegmentOption) {
  const mark = useRef<View>(null)
  const explain = where && (() => showTip(where.tip, mark.current))
  return { mark, explain, tap: { ...tap, onLongPress: explain ?? tap.onLongPress } }
}

type Letters = TypoSpec & { color: ColorToken }

type Props = {
  option: SegmentOption
  mark: Ref<View>
  explain?: () => void
  /** Leaves the mark out. */
  isTight?: boolean
  label: Letters
  count: Letters
}

/** Narrower windows have no room for marks beside long words. */
const ROOM_FOR_MARKS = 480

export function useMayHaveMarks(): boolean {
  const hasLongWords = useHasLongWords()
  return useWindowDimensions().width >= ROOM_FOR_MARKS || !hasLongWords
}

/** What a segment says, in either look. */
export function SegmentContent({ option, mark, explain, isTight, label, count }: Props) {
  const hasRoom = useMayHaveMarks() && !isTight
  return (
    <>
      {option.where && hasRoom && (
        <WhereMark where={option.where} color={label.color} ref={mark} onPress={explain} />
      )}
      {/* Its tip still has to know where it belongs. */}
      {option.where && !hasRoom && <View ref={mark} collapsable={false} style={styles.segment} />}
      <Shrink>
        <TaText wrap="nowrap" style={label}>
          {option.label}
        </TaText>
      </Shrink>
      {option.count !== undefined && option.count > 0 && (
        <TaText wrap="nowrap" style={count}>
          {String(option.count)}
        </TaText>
      )}
    </>
  )
}

type MarkProps = { where: Where; color: ColorToken; ref: Ref<View>; onPress?: () => void }

/** Part of its segment, and so no control of its own; who can't tap it, holds the segment. */
const WhereMark = ({ where, color, ref, onPress }: MarkProps) => (
  <View {...ownTaps(onPress)} role="img" aria-label={useSpoken(where.label)} style={styles.mark}>
    <View ref={ref}>
      <Icon name={where.icon} size={12} color={color} />
    </View>
  </View>
)

const ownTaps = (onPress?: () => void): ViewProps => ({
  onStartShouldSetResponder: () => true,
  onResponderRelease: onPress,
  // Browsers tell the segment of the click all the same.
  ...(Platform.OS === 'web' && { onClick: (event: Event) => event.stopPropagation() }),
})

const styles = StyleSheet.create({
  // Larger for a finger, within the room of the icon.
  mark: { padding: 8, margin: -8 },
  segment: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
})
