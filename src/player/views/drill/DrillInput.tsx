import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Platform, StyleSheet, type TextInputProps, View } from 'react-native'
import { isOnLatinKeys } from '@/study/typing/spellings'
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
  const KeyField = Platform.OS === 'web' ? WebField : PhoneField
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

/** For so long after a text has changed, the key that did it may still be named. */
const KEY_NAMED_MS = 300

/**
 * Android's keyboards mostly name a key only once the text has changed, and real ones name none. So
 * what is written tells all, but for what is erased where nothing is.
 */
function PhoneField({ kind, onKeys, onErase, onText, onEnter, onHardware, ...props }: FieldProps) {
  const { label, resetKey } = props
  const [shown, setShown] = useState('')
  /**
   * The next letter may come before the last is drawn. What follows after the first `keyed` letters is
   * what a Japanese input method makes of a real keyboard's keys.
   */
  const written = useRef({ text: '', keyed: 0, at: 0 })
  function keep(text: string, keyed: number): void {
    written.current = { text, keyed, at: Date.now() }
    setShown(text)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: each sentence starts anew.
  useEffect(() => keep('', 0), [resetKey])

  function onKeyPress({ nativeEvent: { key } }: { nativeEvent: KeyEvent }): void {
    const { text, at } = written.current
    if (key === 'Backspace' && text === '' && Date.now() - at > KEY_NAMED_MS) onErase()
  }
  function onChangeText(text: string): void {
    const { text: before, keyed } = written.current
    const keys = changedKeys(before, text)
    if (kind === 'native' || (keyed === before.length && keys.every(isOnLatinKeys))) {
      keep(text, text.length)
      if (kind === 'app' && keys.some(isTypingKey)) onHardware?.()
      for (const key of keys) key === 'Backspace' ? onErase() : onKeys(key)
      return
    }
    let same = keyed
    while (!text.startsWith(before.slice(0, same))) same--
    keep(text, same)
    onText?.(text.slice(same).replace(MARKS, ''), false)
  }
  return (
    <GhostInput
      {...HIDDEN}
      // Only for passwords do all of Android's keyboards give single letters instead of words.
      keyboardType="visible-password"
      showSoftInputOnFocus={kind === 'native'}
      accessibilityLabel={label}
      value={shown}
      onKeyPress={onKeyPress}
      onChangeText={onChangeText}
      onSubmitEditing={onEnter}
    />
  )
}

/** A longer text is of no use to anyone. */
const MOST = 64

/** What a key writes comes as text as well, from some input methods a moment later. */
const ECHO_MS = 300

/** Browsers tell key by key; where no key was told, what is written does. */
function WebField({ kind, onKeys, onErase, onText, onEnter, onHardware, ...props }: FieldProps) {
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
