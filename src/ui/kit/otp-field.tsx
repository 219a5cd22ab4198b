import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useFrozen } from '@/core/state/frozen'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import type { ControlName } from '@/registry'
import { TapInput } from './tap-input'
import { Caret } from './text-fields'

type Props = {
  /** How many digits the code has. */
  length: number
  value: string
  k: ControlName
  /** Takes what is typed as soon as it shows. */
  autoFocus?: boolean
  onChangeText: (digits: string) => void
  onSubmitEditing?: () => void
}

/** Takes a code of digits, one in each cell. */
export function OtpField(props: Props) {
  const { length, value, k, autoFocus = true, onChangeText, onSubmitEditing } = props
  const { c } = useTheme()
  const live = !useFrozen()
  // A Japanese keyboard writes wide digits, "１２３", and doubles them if they change meanwhile.
  const [written, setWritten] = useState(value)
  function write(text: string): void {
    setWritten(text)
    onChangeText(narrow(text).replace(/\D/g, '').slice(0, length))
  }
  const cells = Array.from({ length }, (_, place) => place)
  return (
    <View style={styles.cells}>
      {cells.map(place => {
        const isNext = place === value.length
        const border = { borderColor: isNext ? c.text2 : c.line, borderWidth: isNext ? 1.5 : 1 }
        return (
          <View key={place} aria-hidden style={[styles.cell, border, { backgroundColor: c.panel }]}>
            {isNext ? <Caret h={24} ml={0} /> : <Digit text={value[place]} />}
          </View>
        )
      })}
      <TapInput
        k={k}
        accessibilityLabel="输入验证码"
        value={narrow(written) === value ? written : value}
        onChangeText={write}
        onSubmitEditing={onSubmitEditing}
        keyboardType="number-pad"
        inputMode="numeric"
        autoComplete="one-time-code"
        textContentType="oneTimeCode"
        autoFocus={autoFocus && live}
        style={styles.input}
      />
    </View>
  )
}

const narrow = (text: string) => text.normalize('NFKC')

const Digit = ({ text = '' }) => (
  <TaText raw wrap="nowrap" style={{ family: 'mono', size: 24, weight: 600, color: 'text' }}>
    {text}
  </TaText>
)

const styles = StyleSheet.create({
  cells: { flexDirection: 'row', gap: 8 },
  cell: {
    flex: 1,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
  },
  // Lies over the cells and takes what is typed; they show it. What is wholly see-through, Android
  // reads to nobody.
  input: {
    ...StyleSheet.absoluteFill,
    opacity: 0.01,
    outlineWidth: 0,
  },
})
