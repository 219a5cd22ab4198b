import * as Engine from 'expo-speech'
import { inTime } from '../in-time'
import type { Speech } from './types'

/** A phone without a speech engine never answers. */
const ANSWERS_WITHIN_MS = 5000

let stopCurrent = () => {}

const answered = <T>(answer: Promise<T>): Promise<T> =>
  inTime(answer, ANSWERS_WITHIN_MS, new Error('No speech engine answers'))

export const speech: Speech = {
  voices: () => answered(Engine.getAvailableVoicesAsync()),

  async speak(text, language, rate) {
    speech.stop()
    if (text.length > Engine.maxSpeechInputLength) throw new Error('The text is too long to speak')
    return new Promise((resolve, reject) => {
      let stopped = false
      stopCurrent = () => {
        stopped = true
        resolve('stopped')
      }
      const say = () => {
        if (stopped) return
        Engine.speak(text, {
          language,
          rate,
          onDone: () => resolve('done'),
          onStopped: () => resolve('stopped'),
          onError: reject,
        })
      }
      // What is said before the engine has started can't be stopped. Asking for the voices
      // waits for the start, also where the list itself fails.
      answered(Engine.getAvailableVoicesAsync().catch(() => {}))
        .then(say)
        .catch(reject)
    })
  },

  stop() {
    stopCurrent()
    Engine.stop().catch(() => {})
  },
}
