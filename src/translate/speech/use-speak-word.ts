import { useEffect, useRef, useState } from 'react'
import type { StudyLang } from '@/core/lang/packs'
import { schedule, useScene } from '@/core/state/frozen'
import { speakWord, speechProblem } from './speak-word'

/** In a scene, which makes no sound, the button looks pressed for so long. */
const PRESSED_MS = 1200

type Options = {
  /** Of the text; the study language where it isn't known. */
  lang?: StudyLang
  /** Pauses what else may be heard. */
  before?: () => void
}

/** The state of a button that speaks the text. */
export function useSpeakWord(text: string | null, { lang, before }: Options = {}) {
  const isScene = useScene()
  const [spoken, setSpoken] = useState<string | null>(null)
  const [notice, setNotice] = useState<string | null>(null)
  const stop = useRef<(() => void) | null>(null)
  const speaking = text !== null && spoken === text

  useEffect(() => {
    if (isScene && speaking) return schedule(() => setSpoken(null), PRESSED_MS)
  }, [isScene, speaking])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another word, or none, ends this one
  useEffect(
    () => () => {
      stop.current?.()
      stop.current = null
    },
    [text],
  )

  function onSpeak() {
    if (text === null) return
    if (isScene) return setSpoken(speaking ? null : text)
    if (speaking) return stop.current?.()
    before?.()
    setSpoken(text)
    setNotice(null)
    const onEnd = (isDone: boolean) => {
      setSpoken(now => (now === text ? null : now))
      if (!isDone) setNotice(speechProblem())
    }
    stop.current = speakWord(text, onEnd, lang)
  }

  return { speaking, onSpeak, notice, clearNotice: () => setNotice(null) }
}
