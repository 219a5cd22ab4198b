import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { moduleOf, SharedObject } from './expo'

const DURATION_SEC = 480

/** Java's URL class throws at an unknown scheme, and at a port that isn't a number. */
const KNOWN_TO_JAVA = /^(https?|file):\/\/[^/:]*(:\d*)?(\/|$)/

type State = 'idle' | 'buffering' | 'ready' | 'ended'

/** Fakes the system's player. Its time passes only when a test advances it. */
export class AudioPlayer extends SharedObject {
  volume = 1
  /** What the lock screen shows. */
  card: { title: string } | null = null
  #isToPlay = false
  /** Whether data arrives. */
  #isFed = true
  #state: State = 'idle'
  #seconds = 0
  /** Known only once there is sound. */
  #durationSec = 0
  #isReleased = false

  /** Whether sound comes out. */
  get playing() {
    return this.#isToPlay && this.#state === 'ready'
  }
  get currentStatus() {
    if (this.#isReleased) throw new Error('Cannot use shared object that was already released')
    const isBuffering = this.#state === 'buffering'
    return {
      currentTime: this.#seconds,
      duration: this.#durationSec,
      playbackState: this.#state,
      playing: isBuffering ? this.#isToPlay : this.playing,
      isLoaded: this.#state === 'ready' || this.#state === 'ended',
      isBuffering,
      didJustFinish: false,
      error: null,
    }
  }
  #tell(more: object = {}) {
    const report = { ...this.currentStatus, ...more }
    setImmediate(() => this.emit('playbackStatusUpdate', report))
  }
  #become(state: State, more: object = {}) {
    this.#state = state
    if (state === 'ready') this.#durationSec = DURATION_SEC
    this.#tell(more)
  }
  /** Buffers, as the player does at every new position. */
  #buffer(next: State = 'ready', more: object = {}) {
    this.#become('buffering')
    setImmediate(() => {
      if (this.#isFed && this.#state === 'buffering') this.#become(next, more)
    })
  }

  replace({ uri }: { uri: string }) {
    const isThere = !uri.startsWith('file:') || existsSync(fileURLToPath(uri))
    this.#seconds = 0
    this.#durationSec = 0
    if (isThere) this.#buffer()
    else this.#buffer('idle', { error: 'Source error' })
  }
  play() {
    this.#isToPlay = true
    this.#tell()
  }
  pause() {
    this.#isToPlay = false
    this.#tell()
  }
  async seekTo(seconds: number) {
    this.#seconds = seconds
    if (this.#state !== 'idle') this.#buffer()
  }
  setPlaybackRate() {}
  setActiveForLockScreen(isShown: boolean, card?: { title: string; artworkUrl?: string }) {
    this.#draw(isShown && card ? card : null)
  }
  updateLockScreenMetadata(card: { title: string; artworkUrl?: string }) {
    if (this.card) this.#draw(card)
  }
  #draw(card: { title: string; artworkUrl?: string } | null) {
    const { artworkUrl } = card ?? {}
    if (artworkUrl && !KNOWN_TO_JAVA.test(artworkUrl)) throw new Error('Malformed URL')
    this.card = card
  }
  override release() {
    this.#isReleased = true
  }

  playTo(seconds: number) {
    this.#seconds = seconds
    this.#tell()
  }
  playToEnd() {
    this.#seconds = DURATION_SEC
    this.#become('ended', { didJustFinish: true })
  }
  /** Stops the data, or lets it arrive again. */
  feed(isFed: boolean) {
    this.#isFed = isFed
    this.#buffer()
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
