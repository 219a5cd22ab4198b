import { createAudioPlayer } from 'expo-audio'
import '@/platform/audio/audio-mode'
import type { Sounds } from './types'

// Playback continues during a short sound, in other apps too.
const BESIDE_THE_PLAYER = { keepAudioSessionActive: true }

export const sounds: Sounds = {
  make(asset) {
    const player = createAudioPlayer(asset, BESIDE_THE_PLAYER)
    player.addListener('playbackStatusUpdate', ({ didJustFinish }) => {
      if (!didJustFinish) return
      // Rewinds now, so that the next start has no delay.
      player.pause()
      player.seekTo(0).catch(() => {})
    })
    return {
      isReady: () => player.isLoaded && !player.playing,
      play() {
        try {
          player.seekTo(0).catch(() => {})
          player.play()
          return true
        } catch {
          return false
        }
      },
    }
  },

  playFile(path, maxMs) {
    const player = createAudioPlayer(path, BESIDE_THE_PLAYER)
    let stop = () => {}
    let isTimed = false
    const ended = new Promise<'done' | 'stopped'>((resolve, reject) => {
      stop = () => resolve('stopped')
      player.addListener('playbackStatusUpdate', ({ isLoaded, didJustFinish, error }) => {
        if (error) reject(new Error(error))
        else if (didJustFinish) resolve('done')
        else if (isLoaded && maxMs && !isTimed) {
          isTimed = true
          setTimeout(stop, maxMs)
        }
      })
      player.play()
    }).finally(() => {
      player.pause()
      player.remove()
      player.release()
    })
    return { ended, stop }
  },
}
