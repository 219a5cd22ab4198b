import { type Ref, useRef } from 'react'
import { View } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import type { ColorToken } from '@/design/theme'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { showTip } from '@/nav/tip-store'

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

/** For a segment, whose long press explains the mark in it as well. */
export function useWhereTip(where: Where | undefined) {
  const mark = useRef<View>(null)
  return { mark, explain: where && (() => showTip(where.tip, mark.current)) }
}

type Props = { where: Where; color: ColorToken; ref: Ref<View>; onPress?: () => void }

export function WhereMark({ where, color, ref, onPress }: Props) {
  return (
    <Tap labelOverride={where.label} hitSlop={8} onPress={onPress}>
      <View ref={ref}>
        <Icon name={where.icon} size={12} color={color} />
      </View>
    </Tap>
  )
}
