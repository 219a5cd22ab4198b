import { useEffect, useRef, useState } from 'react'
import { schedule, useScene } from '@/core/state/frozen'
import { speakWord, speechProblem } from './speak-word'

/** In a scene, which makes no sound, the button looks pressed for so long. */
const PRESSED_MS = 1200

/** The state of a button that speaks the text. `before` pauses what else may be heard. */
export function useSpeakWord(text: string | null, before?: () => void) {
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
    stop.current = speakWord(text, isDone => {
      setSpoken(now => (now === text ? null : now))
      if (!isDone) setNotice(speechProblem())
    })
  }

  return { speaking, onSpeak, notice, clearNotice: () => setNotice(null) }
}
