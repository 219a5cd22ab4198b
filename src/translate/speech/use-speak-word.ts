import { useEffect, useRef, useState } from 'react'
import type { StudyLang } from '@/core/lang/packs'
import { speakWord, speechProblem } from './speak-word'

type Options = {
  /** The text's language. Defaults to the study language. */
  lang?: StudyLang
  /** Pauses other audio. */
  before?: () => void
}

/** Returns the state of a button that reads the text aloud. */
export function useSpeakWord(text: string | null, { lang, before }: Options = {}) {
  const [speaking, setSpeaking] = useState(false)
  const [notice, setNotice] = useState<string | null>(null)
  const stop = useRef<(() => void) | null>(null)

  // A new text doesn't stop the voice, because a word's reading can change once it is looked up.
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
