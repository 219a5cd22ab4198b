import { useEffect, useRef, useState } from 'react'
import type { StudyLang } from '@/core/lang/packs'
import { speakWord, speechProblem } from './speak-word'

type Options = {
  /** Of the text; the study language where it isn't known. */
  lang?: StudyLang
  /** Pauses what else may be heard. */
  before?: () => void
}

/** The state of a button that speaks the text. */
export function useSpeakWord(text: string | null, { lang, before }: Options = {}) {
  const [speaking, setSpeaking] = useState(false)
  const [notice, setNotice] = useState<string | null>(null)
  const stop = useRef<(() => void) | null>(null)

  // Another text doesn't end it: a word may read otherwise once it has been looked up.
  useEffect(() => () => stop.current?.(), [])

  function onSpeak() {
    if (text === null) return
    if (speaking) return stop.current?.()
    before?.()
    setSpeaking(true)
    setNotice(null)
    const onEnd = (isDone: boolean) => {
      setSpeaking(false)
      if (!isDone) setNotice(speechProblem())
    }
    stop.current = speakWord(text, onEnd, lang)
  }

  return { speaking, onSpeak, notice, clearNotice: () => setNotice(null) }
}
