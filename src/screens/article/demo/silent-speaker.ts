import { schedule } from '@/core/state/frozen'
import { readingMs } from '@/feeds/articles/full-text'
import type { Speaker } from '../reader'

/** Takes the time of a voice at the designed speed, and makes no sound. */
export function silentSpeaker(): Speaker {
  let stop = () => {}
  return {
    speak(text, _, onEnd) {
      stop()
      stop = schedule(() => onEnd(true), readingMs(text))
    },
    stop: () => stop(),
  }
}
