import { requireOptionalNativeModule } from 'expo'
import * as Engine from 'expo-speech'
import { stayAwake } from '../awake'
import { withTimeout } from '../with-timeout'
import type { Speech } from './types'

/** Timeout for devices without a speech engine, and for an engine that the system has killed. */
const TIMEOUT_MS = 5000

type ReadAloudModule = {
  begin(): void
  end(): void
  addListener(event: 'onInterrupted', listener: () => void): { remove(): void }
}
const readAloudModule = requireOptionalNativeModule<ReadAloudModule>('ReadAloud')

let stopCurrent = () => {}

const withEngineTimeout = <T>(work: Promise<T>): Promise<T> =>
  withTimeout(work, TIMEOUT_MS, new Error('The speech engine does not respond'))

export const speech: Speech = {
  voices: () => withEngineTimeout(Engine.getAvailableVoicesAsync()),

  async speak(text, language, rate) {
    speech.stop()
    stayAwake()
    if (text.length > Engine.maxSpeechInputLength) throw new Error('The text is too long to speak')
    let startTimer: ReturnType<typeof setTimeout> | undefined
    return new Promise<'done' | 'stopped'>((resolve, reject) => {
      let stopped = false
      stopCurrent = () => {
        stopped = true
        resolve('stopped')
      }
      const say = () => {
        if (stopped) return
        startTimer = setTimeout(() => {
          reject(new Error('The speech engine did not start to speak'))
          speech.stop()
        }, TIMEOUT_MS)
        Engine.speak(text, {
          language,
          rate,
          onStart: () => clearTimeout(startTimer),
          onDone: () => resolve('done'),
          onStopped: () => resolve('stopped'),
          onError: reject,
        })
      }
      // Speech that is requested before the engine has started can't be stopped. Asking for the
      // voices waits for the start, even if the list itself fails.
      withEngineTimeout(Engine.getAvailableVoicesAsync().catch(() => {}))
        .then(say)
        .catch(reject)
    }).finally(() => clearTimeout(startTimer))
  },

  stop() {
    stopCurrent()
    Engine.stop().catch(() => {})
  },

  startReadAloudSession(onInterrupted) {
    const subscription = readAloudModule?.addListener('onInterrupted', onInterrupted)
    readAloudModule?.begin()
    return () => {
      subscription?.remove()
      readAloudModule?.end()
    }
  },
}
