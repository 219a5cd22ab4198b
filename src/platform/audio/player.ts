import type { Sound } from '@/platform/sounds/types'
import { cardLines } from './card-lines'
import { beginCopy, type Copying, canPlayFrom, reaches } from './copying'
import { cueAt, enteredCues, msToNextCue } from './cue-clock'
import type { Deck, DeckEvents, DeckStatus, OpenSource } from './deck'
import { fallInStep } from './in-step'
import type {
  AudioEvents,
  CardRecord,
  CopyPart,
  CueTime,
  FetchCopy,
  FloatingState,
  NativeStatus,
  TavolinAudio,
} from './types'

const TIME_EVERY_MS = 100
/** A stream that waits just before a cue must not make the timer spin. */
const SHORTEST_TIMER_MS = 5

const NO_FLOATING_WINDOW: FloatingState = { supported: false, on: false, showing: false }

export type AudioParts = {
  openDeck(events: DeckEvents): Deck
  /** The address under which a deck plays a file of the app or a remote one. */
  openSource(uri: string): Promise<OpenSource>
  makeBeep(): Sound
}

/** A stream in which players only guess where a place lies, as far as is known. */
type Uneven = { fetchCopy: FetchCopy; durationMs?: number }

type Rest = {
  /** Whether playback goes on afterwards. */
  playing: boolean
  /** Until then the deck may fetch the stream. */
  hasStream: boolean
}

type Listeners = { [E in keyof AudioEvents]: Set<(payload: AudioEvents[E]) => void> }

export function createAudio({ openDeck, openSource, makeBeep }: AudioParts): TavolinAudio {
  const listeners: Listeners = {
    onTime: new Set(),
    onCueChange: new Set(),
    onRemoteCommand: new Set(),
    onFloatingChange: new Set(),
    onSeekDone: new Set(),
    onCalibrationBeep: new Set(),
  }

  // Both decks live as long as the app: phones tie the system's card, and browsers the right
  // to make sound, to the player that had them first.
  let deck: Deck | null = null
  let spare: Deck | null = null
  const sources = new Map<Deck, OpenSource>()

  let cues: readonly CueTime[] = []
  /** The cue last reported, -1 before the first; null when the next look must report it anew. */
  let cue: number | null = -1
  let rate = 1
  let card: CardRecord | null = null
  let subs: readonly string[] = []
  let beep: Sound | null = null

  /** Raised by each load and switch; slower work that finds another number gives up. */
  let loadNumber = 0
  let seekNumber = 0
  /** Where the seek under way leads. */
  let soughtMs: number | null = null
  let loadedUri = ''
  /** What streams, until its copy has taken over. */
  let uneven: Uneven | null = null
  let copying: Copying | null = null
  /** The unfinished copy that plays. */
  let played: CopyPart | null = null
  /** While an unfinished copy is being opened, and while another file takes over. */
  let placing: Promise<unknown> | null = null
  let takingOver: Promise<void> | null = null
  /** Silence while a seek waits for the copy. */
  let resting: Rest | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  /** The file being loaded is to begin by itself. */
  let playsAtOnce = false
  let wasPlaying = false
  /** Null when the next look must report the time whether it changed or not. */
  let reportedPlaying: boolean | null = false
  let reportedAt = 0
  const waiting = new Set<() => void>()

  function emit<E extends keyof AudioEvents>(event: E, payload: AudioEvents[E]) {
    for (const listener of [...listeners[event]]) listener(payload)
  }

  function current(): Deck {
    deck ??= makeDeck()
    return deck
  }

  function makeDeck(): Deck {
    const made = openDeck({
      changed: look,
      soughtOnCard(positionMs) {
        if (made !== deck) return
        arriveAt(positionMs)
        emit('onRemoteCommand', { command: 'seek', positionMs })
      },
    })
    made.setRate(rate)
    return made
  }

  // Called by a timer set for the next cue, and by every event of the decks: in the background
  // phones run no timers, and browsers may slow them down.
  function look() {
    for (const resume of [...waiting]) resume()
    if (!deck) return
    clearTimeout(timer)
    if (played && soughtMs === null && deck.status().ended) {
      resting = { playing: true, hasStream: false }
      moveQuietlyTo(deck.status().positionMs)
      return
    }
    const status = statusOf(deck)
    const { positionMs, playing } = status
    if (soughtMs === null) {
      if (cue === null) arriveAt(positionMs)
      else if (playing || wasPlaying) for (const i of enteredCues(cues, cue, positionMs)) enter(i)
    }
    wasPlaying = playing
    const now = performance.now()
    if (playing !== reportedPlaying || (playing && now - reportedAt >= TIME_EVERY_MS)) {
      reportedPlaying = playing
      reportedAt = now
      emit('onTime', reportOf(status))
    }
    if (playing) {
      const untilCue = msToNextCue(cues, cue ?? -1, positionMs, rate)
      const untilTime = reportedAt + TIME_EVERY_MS - now
      timer = setTimeout(look, Math.max(SHORTEST_TIMER_MS, Math.min(untilCue, untilTime)))
    }
  }

  function statusOf(target: Deck): DeckStatus {
    const status = target.status()
    return {
      ...status,
      ...(played && { durationMs: uneven?.durationMs, ended: false }),
      ...(resting && { playing: resting.playing }),
    }
  }

  function reportOf({ playing, waiting, failed, ...deck }: DeckStatus): NativeStatus {
    const positionMs = Math.round(soughtMs ?? deck.positionMs)
    const ended = deck.ended && soughtMs === null
    const isFetching = playing && (resting !== null || waiting)
    // Until its end, the length of a stream can be a guess, and a bad one if it is uneven.
    const guessMs = deck.durationMs && Math.max(deck.durationMs, (uneven && cues.at(-1)?.end) || 0)
    const durationMs = ended ? positionMs : guessMs
    return {
      positionMs,
      durationMs: durationMs && Math.round(durationMs),
      playing,
      ended,
      ...(isFetching && { waiting: resting ? 'copy' : 'stream' }),
      ...(failed && { failed }),
    }
  }

  function lookAnew() {
    reportedPlaying = null
    look()
  }

  function lookSoon() {
    reportedPlaying = null
    setTimeout(look, 0)
  }

  function enter(index: number) {
    cue = index
    drawCard()
    emit('onCueChange', { index })
  }

  function arriveAt(positionMs: number) {
    const index = cueAt(cues, positionMs)
    if (index === cue) return
    if (index >= 0) enter(index)
    else cue = index
  }

  async function moveTo(ms: number) {
    const mine = ++seekNumber
    const requestedAt = performance.now()
    soughtMs = ms
    const isFound = !uneven || ms === 0 || (played && reaches(played, ms))
    const mustRest = resting !== null || !isFound
    const arriving = mustRest ? seekAtRest(ms, mine) : current().seek(ms)
    lookAnew()
    let position: number
    try {
      position = await arriving
    } finally {
      if (mine === seekNumber) soughtMs = null
    }
    if (mine !== seekNumber) return
    arriveAt(position)
    emit('onSeekDone', { requestedAt, doneAt: performance.now(), position })
    lookAnew()
  }

  /** Only the copy knows the place, so there is silence until it reaches that far. */
  async function seekAtRest(ms: number, mine: number): Promise<number> {
    const stream = current()
    resting ??= { playing: stream.status().playing, hasStream: played === null }
    const rest = resting
    // The newest seek goes on for all, unless another file was loaded.
    const isLatest = () => mine === seekNumber && resting === rest
    stream.pause()
    // Right if the stream turns out to be even, and there by then.
    const guess = rest.hasStream ? stream.seek(ms) : null
    guess?.catch(() => {})
    try {
      const found = await seekInPart(ms, rest, isLatest)
      if (found !== null || !isLatest()) return found ?? ms
      if (current() !== stream) return await current().seek(ms)
      if (guess && rest.hasStream) return await guess
      played = null
      await loadInto(stream, loadedUri, loadNumber)
      return await stream.seek(ms)
    } finally {
      if (isLatest()) {
        resting = null
        if (rest.playing) current().play()
      }
    }
  }

  /** Null when the copy is whole and has taken over, when there is none, or for an older seek. */
  async function seekInPart(ms: number, rest: Rest, isLatest: () => boolean) {
    await takingOver
    if (uneven && isLatest()) copying ??= beginCopying(uneven, loadNumber)
    const copy = copying
    copy?.need()
    while (copy && copying === copy && isLatest()) {
      const { part, more } = copy
      if (part && rest.hasStream) {
        // The copy is there sooner if it has the line to itself.
        current().unload()
        rest.hasStream = false
      }
      if (part && !takingOver && canPlayFrom(part, ms)) {
        const opening = openPart(part, ms)
        placing = opening
        const found = await opening
        if (placing === opening) placing = null
        if (found !== null) return found
      }
      await more
    }
    return null
  }

  async function openPart(part: CopyPart, ms: number): Promise<number | null> {
    const target = current()
    try {
      await loadInto(target, part.uri, loadNumber)
      played = part
      return await target.seek(ms)
    } catch {
      // It has just become the whole copy, which has another name, or something else was loaded.
      return null
    }
  }

  /** Playback begins, or will once a seek has its place. */
  function start() {
    if (resting) resting.playing = true
    else current().play()
  }

  function moveQuietlyTo(ms: number) {
    moveTo(ms).catch(error => console.warn('[Tavolin] 音频跳转没成功：', error))
  }

  function drawCard() {
    if (card) current().showCard(cardLines(card, subs, cue ?? -1))
  }

  function setNowPlaying(record: CardRecord) {
    card = record
    subs = []
    drawCard()
  }

  function clearNowPlaying() {
    card = null
    current().hideCard()
  }

  function checkIsLatest(number: number) {
    if (number !== loadNumber) throw new Error('Another file was loaded meanwhile')
  }

  async function loadInto(target: Deck, uri: string, number: number) {
    const source = await openSource(uri)
    try {
      checkIsLatest(number)
    } catch (error) {
      source.release()
      throw error
    }
    sources.get(target)?.release()
    sources.set(target, source)
    await target.load(source, playsAtOnce)
    checkIsLatest(number)
  }

  /** Goes on from another file, at the same position and in the same state. */
  function takeOver(uri: string, number: number, check = (_next: Deck) => {}) {
    const replacing = replaceDeck(uri, number, check)
    const over: Promise<void> = replacing
      .catch(() => {})
      .then(() => {
        if (takingOver === over) takingOver = null
      })
    takingOver = over
    return replacing
  }

  async function replaceDeck(uri: string, number: number, check: (next: Deck) => void) {
    await placing
    checkIsLatest(number)
    const old = current()
    spare ??= makeDeck()
    const next = spare
    next.setAudible(false)
    try {
      await loadInto(next, uri, number)
      check(next)
      await fallInStep(next, old, async ms => {
        await wait(ms)
        checkIsLatest(number)
      })
    } catch (error) {
      if (number === loadNumber) unload(next)
      throw error
    }
    next.setAudible(true)
    old.setAudible(false)
    deck = next
    spare = old
    uneven = null
    played = null
    unload(old)
  }

  function beginCopying(stream: Uneven, number: number, loaded?: Promise<void>): Copying {
    const mine = beginCopy(stream.fetchCopy)
    mine.whole.catch(() => {})
    async function follow() {
      await loaded
      stream.durationMs ??= current().status().durationMs
      const file = await mine.whole
      checkIsLatest(number)
      if (!file) {
        uneven = null
        return
      }
      await takeOver(file, number, next => {
        // Players reckon the length of such a file from its size and its first frames.
        const { durationMs } = stream
        if (played || (durationMs !== undefined && next.status().durationMs === durationMs)) return
        uneven = null
        throw new Error('It is another recording')
      })
      drawCard()
    }
    follow()
      .catch(error => {
        if (number !== loadNumber) return
        console.warn('[Tavolin] 没换成整份音频：', error)
        // Most streams are even. One that is known not to be is copied anew for the next seek.
        if (!mine.part) uneven = null
      })
      .then(() => {
        if (copying === mine) copying = null
        mine.stop()
      })
    return mine
  }

  function endCopying() {
    copying?.stop()
    copying = null
    uneven = null
    played = null
    resting = null
  }

  function unload(target: Deck) {
    target.unload()
    sources.get(target)?.release()
    sources.delete(target)
  }

  /** A stream that broke off goes on where it was. */
  async function resumeBroken(target: Deck) {
    const number = loadNumber
    const { positionMs } = target.status()
    await target.load(sources.get(target)!)
    checkIsLatest(number)
    const arriving = moveTo(positionMs)
    start()
    await arriving
  }

  /** Also ends without timers, as long as something plays. */
  function wait(ms: number): Promise<void> {
    return new Promise(resolve => {
      const due = performance.now() + ms
      const check = () => {
        if (performance.now() < due) return
        waiting.delete(check)
        resolve()
      }
      waiting.add(check)
      setTimeout(check, ms + 1)
    })
  }

  return {
    async load(uri, table, shouldPlay = false, fetchCopy) {
      const number = ++loadNumber
      endCopying()
      const target = current()
      target.pause()
      if (spare) unload(spare)
      cues = []
      cue = -1
      playsAtOnce = shouldPlay
      loadedUri = uri
      const loading = loadInto(target, uri, number)
      if (fetchCopy) {
        uneven = { fetchCopy }
        copying = beginCopying(uneven, number, loading)
      }
      await loading
      cues = table
      if (playsAtOnce) target.play()
      playsAtOnce = false
    },

    unload() {
      loadNumber++
      endCopying()
      playsAtOnce = false
      cues = []
      cue = -1
      for (const target of [deck, spare]) if (target) unload(target)
    },

    play() {
      const target = current()
      const { ended, failed } = target.status()
      if (failed) {
        resumeBroken(target).catch(error => {
          console.warn('[Tavolin] 音频断了，没接上：', error)
          lookSoon()
        })
        return
      }
      // Whoever has just sought wants to go on from there.
      if (ended && soughtMs === null) {
        cue = null
        moveQuietlyTo(0)
      }
      start()
      lookSoon()
    },

    pause() {
      playsAtOnce = false
      if (resting) resting.playing = false
      current().pause()
      lookSoon()
    },

    seek: moveTo,

    seekToCue(index) {
      const target = cues[index]
      if (!target) return
      cue = null
      moveQuietlyTo(target.begin)
    },

    replayCue() {
      const index = cue ?? cueAt(cues, current().status().positionMs)
      const target = cues[Math.max(0, index)]
      if (!target) return
      moveQuietlyTo(target.begin)
      start()
    },

    getStatus: async () => reportOf(statusOf(current())),

    setNowPlaying,
    clearNowPlaying,

    addListener(event, listener) {
      // Whoever listens for the beep is about to measure it: it has to be ready by then.
      if (event === 'onCalibrationBeep') beep ??= makeBeep()
      listeners[event].add(listener)
      return { remove: () => listeners[event].delete(listener) }
    },

    setRate(factor) {
      rate = factor
      deck?.setRate(factor)
      spare?.setRate(factor)
      look()
    },

    setCues(table) {
      cues = table
      cue = null
      lookSoon()
    },

    async switchTo(uri, table) {
      const number = ++loadNumber
      playsAtOnce = false
      await takeOver(uri, number)
      cues = table
      cue = null
      drawCard()
      lookSoon()
    },

    prepareIsland(record) {
      cues = []
      cue = -1
      setNowPlaying(record)
    },

    setCueSubs(texts) {
      subs = texts
      drawCard()
    },

    setFloating: () => NO_FLOATING_WINDOW,
    getFloating: () => NO_FLOATING_WINDOW,

    playCalibrationBeep() {
      beep ??= makeBeep()
      const prepared = beep.isReady()
      const before = performance.now()
      const played = beep.play()
      emit('onCalibrationBeep', { prepared, played, playMs: performance.now() - before })
    },
  }
}
