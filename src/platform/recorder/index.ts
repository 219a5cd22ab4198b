import {
  AudioModule,
  type AudioRecorder,
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
} from 'expo-audio'
import type { Recorder } from './types'

const SETTINGS = {
  extension: '.m4a',
  outputFormat: 'mpeg4',
  audioEncoder: 'aac',
  sampleRate: 44_100,
  numberOfChannels: 1,
  bitRate: 64_000,
  isMeteringEnabled: true,
}

type Running = { recorder: AudioRecorder; startedAt: number; meter: ReturnType<typeof setInterval> }

let running: Running | null = null

function takeRunning(): Running | null {
  const taken = running
  running = null
  if (taken) clearInterval(taken.meter)
  return taken
}

const lengthOf = ({ recorder, startedAt }: Running): number =>
  recorder.getStatus().durationMillis || Date.now() - startedAt

export const recorder: Recorder = {
  async permission() {
    const { granted, canAskAgain } = await getRecordingPermissionsAsync()
    return granted || (canAskAgain && (await requestRecordingPermissionsAsync()).granted)
  },

  async start(everyMs, onMeter, onLost) {
    const before = takeRunning()
    if (before) await stopAndRelease(before.recorder)
    const made: AudioRecorder = new AudioModule.AudioRecorder(SETTINGS)
    try {
      await made.prepareToRecordAsync()
      made.record()
    } catch (error) {
      await stopAndRelease(made).catch(() => {})
      throw error
    }
    const mine: Running = {
      recorder: made,
      startedAt: Date.now(),
      meter: setInterval(
        () => onMeter(made.getStatus().metering ?? Number.NEGATIVE_INFINITY, lengthOf(mine)),
        everyMs,
      ),
    }
    running = mine
    made.addListener('recordingStatusUpdate', ({ hasError }) => {
      if (hasError && running === mine) onLost()
    })
  },

  async stop() {
    const stopped = takeRunning()
    if (!stopped) return null
    const durationMs = lengthOf(stopped)
    const path = await stopAndRelease(stopped.recorder)
    return path ? { path, durationMs } : null
  },
}

async function stopAndRelease(ended: AudioRecorder): Promise<string | null> {
  try {
    await ended.stop()
    return ended.uri
  } finally {
    ended.release()
  }
}
