import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Platform, StyleSheet, type TextInputProps, View } from 'react-native'
import { studyingJapanese } from '@/core/lang/current'
import { GhostInput } from '@/ui/kit/text-fields'
import { changedKeys, type KeyEvent, readKey } from './key-events'
import type { KeyboardKind } from './typing-keyboard'
import { useKeptFocus } from './use-kept-focus'

type Props = {
  /** Read out. */
  label: string
  onKeys(keys: string): void
  onErase(): void
  onEnter?(): void
  kind?: KeyboardKind
  /** Takes the whole text of the phone's Japanese keyboard; `fromNow` when it was just emptied. */
  onText?(text: string, fromNow: boolean): void
  /** A real keyboard was used where the app shows its own. */
  onHardware?(): void
  /** Tells sentences apart. */
  resetKey: string
}

/** What the field is read out as where the line is in sight. */
export const drillInputLabel = () => (studyingJapanese() ? '照着读音打假名' : '照着原文打')

/** Hears what is typed. It covers what it is drawn in and shows nothing. */
export function DrillInput({ kind = 'native', ...props }: Props) {
  const Field = kind === 'system' ? KanaField : KeyField
  return (
    <View ref={useKeptFocus()} style={styles.box}>
      <Field key={kind} kind={kind} {...props} />
    </View>
  )
}

type FieldProps = Props & { kind: KeyboardKind }

/** Aren't typed, so whoever does it makes no mistake. Romaji have signs of their own. */
const MARKS = /(?!['’-])\p{P}/gu

/** The phone's Japanese keyboard edits a text, which is read after every change. */
function KanaField({ label, onText, onEnter, resetKey }: FieldProps) {
  const [text, setText] = useState('')
  const restart = useEffectEvent(() => {
    setText('')
    onText?.('', true)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each sentence starts anew.
  useEffect(restart, [resetKey])
  return (
    <GhostInput
      {...HIDDEN}
      accessibilityLabel={label}
      value={text}
      onChangeText={changed => {
        setText(changed)
        onText?.(changed.replace(MARKS, ''), false)
      }}
      onSubmitEditing={onEnter}
    />
  )
}

/** On Android, only for passwords do all keyboards give single letters instead of words. */
const PLAIN_KEYS = Platform.OS === 'android' ? 'visible-password' : 'ascii-capable'

/** A longer text is of no use to anyone. */
const MOST = 64

/** Any other keyboard is heard key by key. */
function KeyField({ kind, label, onKeys, onErase, onEnter, onHardware, resetKey }: FieldProps) {
  const [text, setText] = useState('')
  /** The last key event didn't say which key it was. */
  const isUnread = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each sentence starts anew.
  useEffect(() => setText(''), [resetKey])

  function press(key: string): void {
    if (key === 'Backspace') onErase()
    else onKeys(key)
  }
  function onKeyPress({ nativeEvent }: { nativeEvent: KeyEvent }): void {
    if (kind === 'app') onHardware?.()
    const key = readKey(nativeEvent)
    isUnread.current = key === 'unknown'
    if (key !== null && key !== 'unknown') press(key)
  }
  function onChangeText(changed: string): void {
    if (isUnread.current) for (const key of changedKeys(text, changed)) press(key)
    isUnread.current = false
    setText(changed.length > MOST ? '' : changed)
  }
  return (
    <GhostInput
      {...HIDDEN}
      keyboardType={PLAIN_KEYS}
      inputMode={kind === 'app' ? 'none' : undefined}
      showSoftInputOnFocus={kind === 'native'}
      accessibilityLabel={label}
      value={text}
      onKeyPress={onKeyPress}
      onChangeText={onChangeText}
      onSubmitEditing={onEnter}
    />
  )
}

const HIDDEN = {
  live: false,
  family: 'jp',
  size: 16,
  caretHidden: true,
  contextMenuHidden: true,
  autoFocus: true,
  autoCapitalize: 'none',
  autoCorrect: false,
  autoComplete: 'off',
  spellCheck: false,
  // The first is for phones, the second for browsers.
  submitBehavior: 'submit',
  blurOnSubmit: false,
  placeholder: undefined,
} satisfies TextInputProps & { live: boolean; family: 'jp'; size: number }

const styles = StyleSheet.create({
  // Input methods mark what isn't settled yet. What is wholly see-through, Android reads to nobody.
  box: { ...StyleSheet.absoluteFill, opacity: 0.01 },
})
