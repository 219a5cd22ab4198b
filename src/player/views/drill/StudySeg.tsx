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
  on: (typeof SEGMENTS)[number]['value']
  /** Goes over to the other one. */
  switchTap: ControlTapProps
  /** Has the button of the typing guide. */
  guide: boolean
  /** Where Japanese is typed. */
  keyboard?: KeyboardChoice
  help?: { tip: string; tap: ControlTapProps }
}

/** Changes between typing a line in sight and typing it by ear. */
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

/** The selected one can't be tapped. */
const Segment = ({ label, tap, children }: SegmentProps) =>
  tap ? (
    <Tap label={label} {...tap} box={TARGET} style={styles.target}>
      {children}
    </Tap>
  ) : (
    <View {...SELECTED}>{children}</View>
  )

// In a browser only tabs and options can be selected.
const SELECTED = Platform.OS === 'web' ? { 'aria-current': true } : { 'aria-selected': true }

const TARGET: ControlTapProps['box'] = { h: layout.hit, m: [-11, 0] }

const styles = StyleSheet.create({
  target: { justifyContent: 'center' },
  gap: { flex: 1 },
})
