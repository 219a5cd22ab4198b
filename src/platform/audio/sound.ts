import { beginCopy, type Copying, canPlayFrom, reaches } from './copying'
import type { Deck, DeckEvents } from './deck'
import { createDecks, type DeckParts } from './decks'
import { fallInStep } from './in-step'
import type { CopyPart, Failed, FetchCopy, Waiting } from './types'

const REFUSED_FOR_MS = 1000

/** A stream in which players only guess where a place lies, as far as is known. */
type Uneven = { fetchCopy: FetchCopy; durationMs?: number }

type Rest = {
  /** Whether playback goes on afterwards. */
  playing: boolean
  /** Until then the deck may fetch the stream. */
  hasStream: boolean
}

export type SoundStatus = {
  /** During a seek the place that it leads to. */
  positionMs: number
  isSeeking: boolean
  /** Missing while nobody knows it. */
  durationMs?: number
  /** Players may only guess the length. */
  isUneven: boolean
  playing: boolean
  waiting?: Waiting
  ended: boolean
  failed: Failed
}

type SoundEvents = DeckEvents & {
  /** The whole copy of a stream has taken over from it. */
  copied(): void
}

/**
 * The sound of one file or stream, and how to get to a place in it. Of an uneven stream a copy is
 * fetched, in which places are exact: seeks rest until it reaches them, and once it is whole it
 * takes over.
 */
export function createSound(parts: DeckParts, events: SoundEvents) {
  const decks = createDecks(parts, { ...events, changed })

  /** Raised by each load and switch; slower work that finds another number gives up. */
  let loadNumber = 0
  let loadedUri = ''
  /** The file being loaded is to begin by itself. */
  let playsAtOnce = false
  /** A file that broke off is being loaded anew, and whether it is to play then. */
  let reopening: { playing: boolean } | null = null

  let seekNumber = 0
  /** Where the seek under way leads. */
  let soughtMs: number | null = null
  /** Silence while a seek waits for the copy. */
  let resting: Rest | null = null

  /** What streams, until its copy has taken over. */
  let uneven: Uneven | null = null
  let copying: Copying | null = null
  /** The unfinished copy that plays. */
  let played: CopyPart | null = null
  /** While an unfinished copy is being opened, and while another file takes over. */
  let placing: Promise<unknown> | null = null
  let takingOver: Promise<void> | null = null
  const waiting = new Set<() => void>()

  function changed() {
    for (const resume of [...waiting]) resume()
    events.changed()
  }

  function checkIsLatest(number: number) {
    if (number !== loadNumber) throw new Error('Another file was loaded meanwhile')
  }

  const loadInto = (target: Deck, uri: string, number: number) =>
    decks.load(
      target,
      uri,
      () => checkIsLatest(number),
      () => playsAtOnce,
    )

  /** Resolves with the place once the player stands there; null when that is out of date. */
  async function seek(ms: number): Promise<number | null> {
    const mine = ++seekNumber
    soughtMs = ms
    // It is there that a broken file will go on once it can be loaded again.
    if (reopening || decks.heard().status().failed) return null
    const isFound = !uneven || ms === 0 || (played && reaches(played, ms))
    const mustRest = resting !== null || !isFound
    let position: number
    try {
      position = await (mustRest ? seekAtRest(ms, mine) : decks.heard().seek(ms))
    } finally {
      if (mine === seekNumber) soughtMs = null
    }
    return mine === seekNumber ? position : null
  }

  /** Only the copy knows the place, so there is silence until it reaches that far. */
  async function seekAtRest(ms: number, mine: number): Promise<number> {
    const stream = decks.heard()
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
      if (decks.heard() !== stream) return await decks.heard().seek(ms)
      if (guess && rest.hasStream) return await guess
      played = null
      await loadInto(stream, loadedUri, loadNumber)
      return await stream.seek(ms)
    } finally {
      if (isLatest()) {
        resting = null
        if (rest.playing) decks.heard().play()
      }
    }
  }

  /** Null when the copy is whole and has taken over, when there is none, or for an older seek. */
  async function seekInPart(ms: number, rest: Rest, isLatest: () => boolean) {
    await takingOver
    // By now the whole copy may be what is heard.
    if (!uneven) return null
    if (isLatest()) copying ??= beginCopying(uneven, loadNumber)
    const copy = copying
    copy?.need()
    while (copy && copying === copy && isLatest()) {
      const { part, more } = copy
      if (part && rest.hasStream) {
        // The copy is there sooner if it has the line to itself.
        decks.heard().unload()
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
    const target = decks.heard()
    try {
      await loadInto(target, part.uri, loadNumber)
      played = part
      return await target.seek(ms)
    } catch {
      // It has just become the whole copy, which has another name, or something else was loaded.
      return null
    }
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
    const old = decks.heard()
    const next = decks.spare()
    next.setAudible(false)
    const waitForIt = async (ms: number) => {
      checkIsLatest(number)
      await wait(ms)
      checkIsLatest(number)
    }
    try {
      // Now and then WebKit refuses a new file that it takes a moment later.
      await loadInto(next, uri, number).catch(async () => {
        await waitForIt(REFUSED_FOR_MS)
        await loadInto(next, uri, number)
      })
      check(next)
      await fallInStep(next, old, waitForIt)
    } catch (error) {
      if (number === loadNumber) decks.unload(next)
      throw error
    }
    decks.swap()
    uneven = null
    played = null
    decks.unload(old)
  }

  function beginCopying(stream: Uneven, number: number, loaded?: Promise<void>): Copying {
    const mine = beginCopy(stream.fetchCopy)
    mine.whole.catch(() => {})
    async function follow() {
      await loaded
      stream.durationMs ??= decks.heard().status().durationMs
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
      events.copied()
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

  /** Nothing goes on of what was loaded. */
  function letGo() {
    seekNumber++
    soughtMs = null
    reopening = null
    copying?.stop()
    copying = null
    uneven = null
    played = null
    resting = null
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

  /** Playback begins, or will once a seek has its place. */
  function play() {
    if (reopening) reopening.playing = true
    else if (resting) resting.playing = true
    else decks.heard().play()
  }

  return {
    isOpen: decks.isOpen,
    setRate: decks.setRate,
    /** What the system's card belongs to. */
    deck: decks.heard,

    async load(uri: string, shouldPlay: boolean, fetchCopy?: FetchCopy) {
      const number = ++loadNumber
      letGo()
      const target = decks.heard()
      target.pause()
      decks.unloadSpare()
      playsAtOnce = shouldPlay
      loadedUri = uri
      const loading = loadInto(target, uri, number)
      if (fetchCopy) {
        uneven = { fetchCopy }
        copying = beginCopying(uneven, number, loading)
      }
      await loading
      if (playsAtOnce) target.play()
      playsAtOnce = false
    },
    unload() {
      loadNumber++
      letGo()
      playsAtOnce = false
      decks.unloadAll()
    },
    async switchTo(uri: string) {
      const number = ++loadNumber
      playsAtOnce = false
      await takeOver(uri, number)
    },
    /** Loads a file anew that broke off. Resolves with where it is to go on, and whether it plays. */
    async reopen(): Promise<{ positionMs: number; playing: boolean }> {
      const number = loadNumber
      const target = decks.heard()
      const mine = { playing: true }
      reopening = mine
      // Loading sets the player back to the beginning, and may fail once more.
      soughtMs ??= target.status().positionMs
      try {
        await decks.reload(target)
      } finally {
        if (reopening === mine) reopening = null
      }
      checkIsLatest(number)
      return { positionMs: soughtMs, playing: mine.playing }
    },

    play,
    pause() {
      playsAtOnce = false
      if (resting) resting.playing = false
      if (reopening) reopening.playing = false
      decks.heard().pause()
    },
    seek,
    /** Where an unfinished copy has ended, if it has: a seek to there waits for the rest. */
    copyOutrunAt(): number | null {
      if (!played || soughtMs !== null) return null
      const { ended, positionMs } = decks.heard().status()
      if (!ended) return null
      resting = { playing: true, hasStream: false }
      return positionMs
    },

    status(): SoundStatus {
      const deck = decks.heard().status()
      const playing = (reopening ?? resting ?? deck).playing
      const isFetching = reopening !== null || deck.waiting
      const waiting = resting ? 'copy' : isFetching ? 'stream' : undefined
      return {
        positionMs: soughtMs ?? deck.positionMs,
        isSeeking: soughtMs !== null,
        durationMs: played ? uneven?.durationMs : deck.durationMs,
        isUneven: uneven !== null,
        playing,
        ...(playing && waiting && { waiting }),
        ended: deck.ended && !played && soughtMs === null,
        failed: !reopening && deck.failed,
      }
    },
  }
}
