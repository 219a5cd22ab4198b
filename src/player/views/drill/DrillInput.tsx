import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Platform, StyleSheet, type TextInputProps, View } from 'react-native'
import { GhostInput } from '@/ui/kit/text-fields'
import { useDrillLang } from '../../study/drill-texts'
import { changedKeys, isTypingKey, type KeyEvent, readKey } from './key-events'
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
const MARKS = /(?!['’-])[\p{P}\p{S}]/gu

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

/** What a key writes comes as text as well, from some input methods a moment later. */
const ECHO_MS = 300

/** Any other keyboard is heard key by key; where no key was told, by what it writes. */
function KeyField({ kind, onKeys, onErase, onText, onEnter, onHardware, ...props }: FieldProps) {
  const { label, resetKey } = props
  const lang = useDrillLang()
  const isComposed = lang === 'vi' || lang === 'ko'
  const [text, setText] = useState('')
  const readAt = useRef(0)
  const drawing = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** The beginning of the text that was read as keys. */
  const echo = useRef('')
  function restart(kept = ''): void {
    echo.current = kept
    setText(kept)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: each sentence starts anew.
  useEffect(restart, [resetKey])

  function press(key: string): void {
    if (key === 'Backspace') onErase()
    else onKeys(key)
  }
  function onKeyPress({ nativeEvent }: { nativeEvent: KeyEvent }): void {
    const told = readKey(nativeEvent, isComposed)
    // Only the text tells how much of what was put together it takes away.
    const key = told === 'Backspace' && isComposed && text !== echo.current ? 'unknown' : told
    clearTimeout(drawing.current)
    readAt.current = 0
    if (key !== 'unknown') {
      // A browser gives the text only once the key is drawn, for which a slow device takes its time.
      readAt.current = Number.POSITIVE_INFINITY
      drawing.current = setTimeout(() => {
        readAt.current = Date.now()
      })
    }
    if (key === null || key === 'unknown') return
    if (kind === 'app' && isTypingKey(key)) onHardware?.()
    press(key)
  }
  function onChangeText(changed: string): void {
    const isEcho = Date.now() - readAt.current < ECHO_MS || !changed.startsWith(echo.current)
    // An input method for Chinese that was left on makes words of letters that were right.
    const isMistaken = lang === 'vi' && /\p{Script=Han}$/u.test(changed)
    if (isEcho || isMistaken) {
      restart(changed.length > MOST ? '' : changed)
      return
    }
    const [before, after] = [text, changed].map(all => all.slice(echo.current.length))
    setText(changed)
    if (kind === 'app') onText?.(after!.replace(MARKS, ''), false)
    else for (const key of changedKeys(before!, after!)) press(key)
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
