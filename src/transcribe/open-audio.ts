import { logReason } from '@/core/net/net-error'
import { downloadAudio } from '@/downloads/segmented-download'
import { files } from '@/platform/files'
import { audioFileName } from '@/playback/audio/offline-audio'
import { type RecognitionRequest, stopIfAborted, TranscribeError } from './recognition'

export type OpenAudio = {
  file: string
  /** Tells how much has been recognised, from 0 to 99 percent. */
  report(percent: number): void
}

/** The audio to recognise as a file on the device, fetched into the work folder if need be. */
export async function openAudio(request: RecognitionRequest): Promise<OpenAudio> {
  const { localAudio, audioUrl, workDir, signal, onProgress } = request
  let shown: number | null = null
  const show = (percent: number, phase?: 1 | 2) => {
    const whole = Math.floor(percent)
    if (whole !== shown) onProgress(whole, phase)
    shown = whole
  }
  if (localAudio && files.info(localAudio)) return { file: localAudio, report: show }

  show(1, 1)
  const name = audioFileName(audioUrl)
  try {
    // Of an earlier try: many hosts put other advertisements into each copy.
    await files.remove(`${workDir}/audio.part`)
    await downloadAudio({ url: audioUrl, folder: workDir, name, knownTotal: null, signal })
  } catch (error) {
    stopIfAborted(signal)
    console.warn('[Tavolin] 音频没下下来：', logReason(error))
    throw new TranscribeError('audio-fetch')
  }
  return { file: `${workDir}/${name}`, report: percent => show(2 + percent * 0.98, 2) }
}
