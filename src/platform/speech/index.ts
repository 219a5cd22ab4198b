import { requireOptionalNativeModule } from 'expo'
import * as Engine from 'expo-speech'
import { stayAwake } from '../awake'
import { withTimeout } from '../with-timeout'
import type { Speech } from './types'

/** Timeout for devices without a speech engine, and for an engine that the system has killed. */
const ANSWERS_WITHIN_MS = 5000

type Reading = {
  begin(): void
  end(): void
  addListener(event: 'onInterrupted', listener: () => void): { remove(): void }
}
const reading = requireOptionalNativeModule<Reading>('ReadAloud')

let stopCurrent = () => {}

const answered = <T>(answer: Promise<T>): Promise<T> =>
  withTimeout(answer, ANSWERS_WITHIN_MS, new Error('The speech engine does not respond'))

export const speech: Speech = {
  voices: () => answered(Engine.getAvailableVoicesAsync()),

  async speak(text, language, rate) {
    speech.stop()
    stayAwake()
    if (text.length > Engine.maxSpeechInputLength) throw new Error('The text is too long to speak')
    let silence: ReturnType<typeof setTimeout> | undefined
    return new Promise<'done' | 'stopped'>((resolve, reject) => {
      let stopped = false
      stopCurrent = () => {
        stopped = true
        resolve('stopped')
      }
      const say = () => {
        if (stopped) return
        silence = setTimeout(() => {
          reject(new Error('The speech engine did not start to speak'))
          speech.stop()
        }, ANSWERS_WITHIN_MS)
        Engine.speak(text, {
          language,
          rate,
          onStart: () => clearTimeout(silence),
          onDone: () => resolve('done'),
          onStopped: () => resolve('stopped'),
          onError: reject,
        })
      }
      // Speech that is requested before the engine has started can't be stopped. Asking for the
      // voices waits for the start, even if the list itself fails.
      answered(Engine.getAvailableVoicesAsync().catch(() => {}))
        .then(say)
        .catch(reject)
    }).finally(() => clearTimeout(silence))
  },

  stop() {
    stopCurrent()
    Engine.stop().catch(() => {})
  },

  readAloud(onInterrupted) {
    const subscription = reading?.addListener('onInterrupted', onInterrupted)
    reading?.begin()
    return () => {
      subscription?.remove()
      reading?.end()
    }
  },
}
