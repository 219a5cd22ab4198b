import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { moduleOf, SharedObject } from './expo'

const DURATION_SEC = 480

/** The system's player. Its time passes only when a test lets it. */
export class AudioPlayer extends SharedObject {
  url = ''
  playing = false
  volume = 1
  #state: 'idle' | 'buffering' | 'ready' | 'ended' = 'idle'
  #seconds = 0

  get currentStatus() {
    return {
      currentTime: this.#seconds,
      duration: DURATION_SEC,
      playbackState: this.#state,
      playing: this.playing,
      isLoaded: this.#state === 'ready' || this.#state === 'ended',
      isBuffering: false,
      didJustFinish: false,
      error: null,
    }
  }
  #tell(more: object = {}) {
    const report = { ...this.currentStatus, ...more }
    setImmediate(() => this.emit('playbackStatusUpdate', report))
  }
  replace({ uri }: { uri: string }) {
    const isThere = !uri.startsWith('file:') || existsSync(fileURLToPath(uri))
    this.url = uri
    this.#seconds = 0
    this.#state = 'buffering'
    setImmediate(() => {
      this.#state = isThere ? 'ready' : 'idle'
      this.#tell(isThere ? {} : { error: 'Source error' })
    })
  }
  play() {
    this.playing = true
    this.#tell()
  }
  pause() {
    this.playing = false
    this.#tell()
  }
  async seekTo(seconds: number) {
    this.#seconds = seconds
    if (this.#state === 'ended') this.#state = 'ready'
    this.#tell()
  }
  setPlaybackRate() {}
  setActiveForLockScreen() {}
  updateLockScreenMetadata() {}

  playTo(seconds: number) {
    this.#seconds = seconds
    this.#tell()
  }
  playToEnd() {
    this.#seconds = DURATION_SEC
    this.#state = 'ended'
    this.#tell({ didJustFinish: true })
  }
}

export function soundOf(players: AudioPlayer[]) {
  class KnownPlayer extends AudioPlayer {
    constructor() {
      super()
      players.push(this)
    }
  }
  return {
    ExpoAudio: moduleOf({
      AudioPlayer: KnownPlayer,
      AudioRecorder: SharedObject,
      AudioPlaylist: SharedObject,
      AudioStream: SharedObject,
      setAudioModeAsync: async () => {},
    }),
  }
}
