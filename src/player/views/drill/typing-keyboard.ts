import { useEffect, useState } from 'react'
import { AppState } from 'react-native'
import { type Settings, useSettings } from '@/core/settings/settings'
import { systemKeyboard } from '@/platform/keyboard'
import type { KeyboardChoice } from './keyboard-choice'
import { useRomajiKeyboardHeight } from './RomajiKeyboard'

/**
 * What a drill is typed with: the app's own keyboard for romaji, the phone's Japanese keyboard, or
 * the phone's usual one.
 */
export type KeyboardKind = 'app' | 'system' | 'native'

export type TypingKeyboard = {
  kind: KeyboardKind
  /** A real keyboard was used, so that the app's own needn't be there. */
  hardware: boolean
  /** How much of the screen the app's own keyboard takes. */
  height: number
  choice: KeyboardChoice
  onHardware(): void
}

/** For a line that is typed as kana, or one of another language. */
export function useTypingKeyboard(japanese: boolean): TypingKeyboard {
  const wanted = useSettings(({ s }) => s.practiceKeyboard)
  const hasJa = useHasJapaneseKeyboard()
  const [hardware, setHardware] = useState(false)
  const appHeight = useRomajiKeyboardHeight()
  const kind = keyboardFor({ japanese, wanted, hasJa })

  const system = kind === 'system'
  const toggle = () => useSettings.getState().set({ practiceKeyboard: system ? 'app' : 'system' })
  return {
    kind,
    hardware,
    height: kind === 'app' && !hardware ? appHeight : 0,
    choice: { hasJa, system, toggle },
    onHardware: () => setHardware(true),
  }
}

type Given = { japanese: boolean; wanted: Settings['practiceKeyboard']; hasJa: boolean }

export function keyboardFor({ japanese, wanted, hasJa }: Given): KeyboardKind {
  if (!japanese) return 'native'
  return wanted === 'system' && hasJa ? 'system' : 'app'
}

/** The last answer. The next drill needn't begin with another keyboard until it is told the same. */
let known = false

/** Asked again whenever the user comes back, maybe from adding one. */
function useHasJapaneseKeyboard(): boolean {
  const [hasJa, setHasJa] = useState(known)
  useEffect(() => {
    let isGone = false
    const ask = () =>
      systemKeyboard.hasJapaneseKeyboard().then(answer => {
        known = answer
        if (!isGone) setHasJa(answer)
      })
    ask()
    const subscription = AppState.addEventListener('change', state => {
      if (state === 'active') ask()
    })
    return () => {
      isGone = true
      subscription.remove()
    }
  }, [])
  return hasJa
}
