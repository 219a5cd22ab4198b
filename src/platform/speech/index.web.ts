import { atNextTap } from '@/platform/next-tap'
import type { Speech, Voice } from './types'

/** Browsers fill their list of voices some time after it is first asked for. */
const VOICES_WITHIN_MS = 1000

// A browser may forget an utterance that nothing refers to, and never tell its end.
let current: { utterance: SpeechSynthesisUtterance; stopped(): void } | null = null

// iPhones drop what is said later than a tap, without a word, until one text was begun within a tap.
// They alone have `standalone`. Others aren't asked: Firefox may show a bar that voices are missing.
atNextTap(() => {
  if ('standalone' in navigator) speechSynthesis.speak(new SpeechSynthesisUtterance(''))
})

function listVoices(): Voice[] {
  return speechSynthesis.getVoices().map(({ name, lang }) => ({ name, language: lang }))
}

export const speech: Speech = {
  async voices() {
    const voices = listVoices()
    if (voices.length > 0) return voices
    await new Promise(resolve => {
      speechSynthesis.addEventListener('voiceschanged', resolve, { once: true })
      setTimeout(resolve, VOICES_WITHIN_MS)
    })
    return listVoices()
  },

  speak(text, language, rate) {
    speech.stop()
    return new Promise((resolve, reject) => {
      const utterance = new SpeechSynthesisUtterance(text)
      utterance.lang = language
      utterance.rate = rate
      utterance.onend = () => resolve('done')
      utterance.onerror = ({ error }) => {
        if (error === 'canceled' || error === 'interrupted') resolve('stopped')
        else reject(new Error(`The browser's voice failed: ${error}`))
      }
      current = { utterance, stopped: () => resolve('stopped') }
      speechSynthesis.speak(utterance)
    })
  },

  stop() {
    // Settled first: the error that the browser reports for a cancelled text comes too late.
    current?.stopped()
    current = null
    speechSynthesis.cancel()
  },

  readAloud: () => () => {},
}
