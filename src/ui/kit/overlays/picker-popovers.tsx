import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { REPEAT_COUNTS, REPEAT_MIN } from '@/core/settings/repeat'
import { Tap } from '@/nav/tap'
import { CountPicker, SpeedPicker } from '../pickers'
import { Popover } from './popover'

// What the dock of an article opens over itself.

type LayerProps = { label: string; bottom: number; onClose: () => void; children: ReactNode }

/** A tap beside the card closes it. */
const PickerPopover = ({ label, bottom, onClose, children }: LayerProps) => (
  <>
    <Tap
      chromeID="picker.backdrop"
      chromeLabel={`收起${label}`}
      onPress={onClose}
      style={StyleSheet.absoluteFill}
    />
    <Popover bottom={bottom} accessibilityLabel={label} onClose={onClose}>
      {children}
    </Popover>
  </>
)

type Picker<Value> = {
  value: Value
  /** From the bottom of the screen. */
  bottom: number
  onPick: (value: Value) => void
  onClose: () => void
}

type SpeedProps = Picker<number> & { onSlide: (speed: number) => void }

export const SpeedPopover = ({ value, onPick, onSlide, ...layer }: SpeedProps) => (
  <PickerPopover label="语速" {...layer}>
    <SpeedPicker value={value} onPick={onPick} onSlide={onSlide} />
  </PickerPopover>
)

/** How often each line is read. */
export const RepeatPopover = ({ value, onPick, ...layer }: Picker<number | 'inf'>) => (
  <PickerPopover label="复读遍数" {...layer}>
    <CountPicker
      title="复读遍数"
      value={value === 'inf' ? '∞' : value}
      from={REPEAT_MIN}
      taps={REPEAT_COUNTS.map(count => ({ k: `pick.${count}`, onPress: () => onPick(count) }))}
      infinityTap={{ k: 'pick.inf', onPress: () => onPick('inf') }}
      accessibilityLabel="复读遍数"
    />
  </PickerPopover>
)
