import { queue } from '@/platform/queue'
import { type ShadowRecording, shadowAudio } from '@/study/shadow/recorder'
import {
  createVoiceGate,
  isShadowHint,
  keptMs,
  trimLevels,
  type VoiceGate,
} from '@/study/shadow/rules'
import { clearNotice, NOTHING_RECORDED, setStudy, study } from './state'
import { createWait } from './view'

// The recording of a line, from the tap on the microphone on.

type Recording = {
  gate: VoiceGate
  /** Until the recorder has started there is nothing to stop. */
  isRunning: boolean
}

let recording: Recording | null = null

/** A recorder that is slow to start or to stop keeps the next recording waiting. */
const inTurn = queue()

/** Ends a recording that goes on too long. */
export const recordLimit = createWait()
/** Stands in for the end of the line where no player tells it. */
export const demoEnd = createWait()

/** "dropped" when nobody wants it any more by the time it runs. */
export function startRecording(
  onLost: () => void,
): Promise<'running' | 'refused' | 'failed' | 'dropped'> {
  const mine: Recording = { gate: createVoiceGate(), isRunning: false }
  recording = mine
  setStudy({ recording: NOTHING_RECORDED })
  const isWanted = () => recording === mine
  return inTurn(async () => {
    if (!isWanted()) return 'dropped'
    const outcome = await openMicrophone(isWanted, mine.gate, onLost)
    if (!isWanted()) {
      await discardRecorded()
      return 'dropped'
    }
    mine.isRunning = outcome === 'running'
    if (!mine.isRunning) recording = null
    return outcome
  })
}

async function openMicrophone(isWanted: () => boolean, gate: VoiceGate, onLost: () => void) {
  function hear(level: number, ms: number): void {
    if (!isWanted()) return
    gate.feed(level, ms)
    setStudy({ recording: { levels: [...study().recording.levels, level], ms } })
  }
  try {
    if (!(await shadowAudio.permission())) return 'refused'
    if (isWanted()) await shadowAudio.start(hear, () => isWanted() && onLost())
    return 'running'
  } catch (error) {
    console.warn('[Tavolin] 跟读没开成麦：', error)
    return 'failed'
  }
}

async function discardRecorded(): Promise<void> {
  const recorded = await shadowAudio.stop().catch(() => null)
  if (recorded) shadowAudio.discard(recorded.uri)
}

/** Ends the recording, and throws it away. */
export function dropRecording(): void {
  cancelShadowWaits()
  // One that is just starting sees for itself that nobody wants it.
  if (recording?.isRunning) void inTurn(discardRecorded)
  recording = null
}

export function cancelShadowWaits(): void {
  recordLimit.cancel()
  demoEnd.cancel()
}

/** Ends shadowing as it stands. */
export function dropShadow(): void {
  dropRecording()
  shadowAudio.stopPlay()
  setStudy({ shadow: null })
  // Only said where the user reads.
  if (isShadowHint(study().notice?.text)) clearNotice()
}

type Recorded = ShadowRecording & {
  levels: readonly number[]
  /** Whether there is a voice in it. */
  isHeard: boolean
}

export function recordingState(): 'none' | 'starting' | 'running' {
  if (!recording) return 'none'
  return recording.isRunning ? 'running' : 'starting'
}

/** Null where it failed. Only what was said counts. */
export async function stopRecording(): Promise<Recorded | null> {
  if (!recording) return null
  const { gate } = recording
  recording = null
  recordLimit.cancel()
  const { levels, ms } = study().recording
  const isHeard = gate.spoke()
  try {
    const recorded = await inTurn(() => shadowAudio.stop(isHeard ? keptMs(ms, gate) : undefined))
    return recorded && { ...recorded, isHeard, levels: trimLevels(levels, recorded.durationMs) }
  } catch (error) {
    console.warn('[Tavolin] 跟读没录成：', error)
    return null
  }
}
