import { setReword } from '@/core/labels'
import { setFlowsWriter } from '@/core/settings/flow-store'
import { setSettingsWriter } from '@/core/settings/settings'
import { schedule } from '@/core/state/frozen'
import { setTelemetrySink } from '@/core/telemetry-facade'
import { setUserDatabase } from '@/core/user-values'
import { sounds } from '@/platform/sounds'
import type { Sounds } from '@/platform/sounds/types'
import { speech } from '@/platform/speech'
import type { Speech } from '@/platform/speech/types'
import { stopWithoutSaving } from '@/playback/core/playback'

const SILENT_SOUNDS: Sounds = {
  make: () => ({ isReady: () => true, play: () => true }),
  playFile: () => ({ ended: Promise.resolve('done'), stop() {} }),
}

/** How long a speak button looks pressed. */
const SPEAKING_MS = 1200

let endSpeaking = () => {}

const SILENT_SPEECH: Speech = {
  voices: async () => [{ name: 'silent', language: 'ja-JP' }],
  speak: () =>
    new Promise(resolve => {
      endSpeaking = () => resolve('stopped')
      schedule(() => resolve('done'), SPEAKING_MS)
    }),
  stop: () => endSpeaking(),
  startReadAloudSession: () => () => {},
}

/**
 * Stops playback and undoes what live mode has installed: on a phone, live mode starts before a
 * designed screen can be opened. Until the next start, nothing is stored or counted. Also mutes
 * sounds and keeps the designed wording.
 */
export function leaveLiveMode(): void {
  stopWithoutSaving()
  setSettingsWriter(null)
  setFlowsWriter(null)
  setUserDatabase(null)
  setTelemetrySink(null)
  setReword(text => text)
  Object.assign(sounds, SILENT_SOUNDS)
  Object.assign(speech, SILENT_SPEECH)
}
