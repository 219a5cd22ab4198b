import { Asset } from 'expo-asset'
import { acquireAudioElement, releaseAudioElement } from '@/platform/audio-elements'
import { files } from '@/platform/files'
import type { Sounds } from './types'

/** Created at the first sound, because the browser refuses it before a tap. */
let output: AudioContext | null = null

async function decode(asset: number): Promise<AudioBuffer> {
  const response = await fetch(Asset.fromModule(asset).uri)
  const decoder = new OfflineAudioContext(1, 1, 48_000)
  return decoder.decodeAudioData(await response.arrayBuffer())
}

export const sounds: Sounds = {
  make(asset) {
    let buffer: AudioBuffer | null = null
    decode(asset).then(
      decoded => {
        buffer = decoded
      },
      error => console.warn('[Tavolin] 音效没载入：', error),
    )
    return {
      isReady: () => buffer !== null,
      play() {
        if (!buffer) return false
        try {
          output ??= new AudioContext({ latencyHint: 'interactive' })
          if (output.state === 'suspended') output.resume().catch(() => {})
          const source = new AudioBufferSourceNode(output, { buffer })
          source.connect(output.destination)
          source.start()
          return true
        } catch {
          return false
        }
      },
    }
  },

  playFile(path, maxMs) {
    const media = acquireAudioElement()
    let isOver = false
    let stop = () => {}

    async function play(whenDone: () => void) {
      const { url, release } = await files.openUrl(path)
      ended.then(release, release)
      if (isOver) return
      media.src = url
      media.onended = whenDone
      await media.play()
      if (maxMs) setTimeout(stop, maxMs)
    }

    const ended = new Promise<'done' | 'stopped'>((resolve, reject) => {
      stop = () => resolve('stopped')
      play(() => resolve('done')).catch(reject)
    }).finally(() => {
      isOver = true
      releaseAudioElement(media)
    })
    return { ended, stop }
  },
}
