import { isEndless, REPEAT_COUNTS, REPEAT_MIN, repeatPickerTitle } from '@/core/settings/repeat'
import { useSettings } from '@/core/settings/settings'
import { Popover } from '@/ui/kit/overlays/popover'
import { CountPicker, SPEED_LEVELS, SpeedPicker } from '@/ui/kit/pickers'
import type { PlayerProps } from '../../types'

// Popovers that the dock's buttons open and close.

/** Distance from the bottom of the screen. */
export const PICKER_BOTTOM = 188

export function RepeatPickerLayer({ act, tap }: PlayerProps) {
  const { repeatCount, autoPause } = useSettings(({ s }) => s)
  const count = isEndless(repeatCount) ? 'inf' : Number(repeatCount)
  return (
    <Popover bottom={PICKER_BOTTOM} accessibilityLabel="复读遍数" onClose={act.closeOverlay}>
      <CountPicker
        title={repeatPickerTitle(count, autoPause)}
        value={count === 'inf' ? '∞' : Math.max(REPEAT_MIN, count)}
        from={REPEAT_MIN}
        taps={REPEAT_COUNTS.map(n => tap(`pick.${n}`, () => act.pickRepeat(n)))}
        infinityTap={tap('pick.inf', () => act.pickRepeat('inf'))}
        accessibilityLabel="复读遍数"
      />
    </Popover>
  )
}

export function SpeedPickerLayer({ act, tap }: PlayerProps) {
  const speed = useSettings(({ s }) => s.speed)
  return (
    <Popover bottom={PICKER_BOTTOM} accessibilityLabel="语速" onClose={act.closeOverlay}>
      <SpeedPicker
        value={speed}
        onPick={act.pickSpeed}
        onSlide={act.slideSpeed}
        taps={SPEED_LEVELS.map(({ value }) => tap(`speed.${value}`, () => act.pickSpeed(value)))}
      />
    </Popover>
  )
}
