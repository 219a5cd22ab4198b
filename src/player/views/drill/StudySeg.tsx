import type { ReactNode } from 'react'
import { Platform, StyleSheet, View } from 'react-native'
import { layout } from '@/design/tokens'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { HelpButton } from '@/ui/kit/help-button'
import type { KeyboardChoice } from './keyboard-choice'
import { Strip, StripChip } from './strip'
import { TypingGuideButton } from './TypingGuide'

const SEGMENTS = [
  { value: 'practice', icon: 'keyboard', label: '练习' },
  { value: 'dictation', icon: 'headphones', label: '听写' },
] as const

type Props = {
  /** The current mode. */
  on: (typeof SEGMENTS)[number]['value']
  /** Switches to the other mode. */
  switchTap: ControlTapProps
  /** Shows the button for the typing guide. */
  guide: boolean
  /** Only for Japanese. */
  keyboard?: KeyboardChoice
  help?: { tip: string; tap: ControlTapProps }
}

/** Switches between practice and dictation. */
export function StudySeg({ on, switchTap, guide, keyboard, help }: Props) {
  return (
    <Strip label="练习还是听写">
      {SEGMENTS.map(({ value, icon, label }) => (
        <Segment key={value} label={label} tap={value === on ? null : switchTap}>
          <StripChip icon={icon} on={value === on} parts={[{ text: label }]} />
        </Segment>
      ))}
      <View style={styles.gap} />
      {guide && <TypingGuideButton keyboard={keyboard} />}
      {help && <HelpButton tip={help.tip} tap={help.tap} placement="end" />}
    </Strip>
  )
}

type SegmentProps = { label: string; tap: ControlTapProps | null; children: ReactNode }

/** A segment, which can't be tapped while it is selected. */
const Segment = ({ label, tap, children }: SegmentProps) =>
  tap ? (
    <Tap label={label} {...tap} box={TARGET} style={styles.target}>
      {children}
    </Tap>
  ) : (
    <View {...SELECTED}>{children}</View>
  )

// In browsers, `aria-selected` is only valid for tabs and options.
const SELECTED = Platform.OS === 'web' ? { 'aria-current': true } : { 'aria-selected': true }

const TARGET: ControlTapProps['box'] = { h: layout.hit, m: [-11, 0] }

const styles = StyleSheet.create({
  target: { justifyContent: 'center' },
  gap: { flex: 1 },
})
