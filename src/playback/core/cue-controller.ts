import { playsOf, type RepeatCount } from '@/core/settings/repeat'
import type { Cue } from '@/transcripts/subtitles/cue'
import { cueAt, lastBegun, nextCueIndex, prevCueIndex } from '@/transcripts/subtitles/cue-search'

/** How the controller reads and moves the player. */
export type PlaybackDriver = {
  /** The position in ms. Right after a seek it is the place that was sought. */
  now(): number
  seek(ms: number): void
  play(): void
  pause(): void
  paused(): boolean
}

export type PlaybackOptions = {
  /** The pause before a line is repeated, as a part of the line's length. */
  repeatGap: number
  /** The line that the user sees, or -1. */
  shown(): number
  onIndex(index: number): void
  /** Which play of the current line it is, from 1; 0 while lines aren't repeated. */
  onPass(pass: number): void
  /** The player was paused before it repeats the line. */
  onGap(): void
  /** The line at whose end the player was paused. */
  onSettled(index: number): void
  /** The last of the chosen lines was heard. True when others follow in another item. */
  onChosenHeard(): boolean
}

export type CueController = ReturnType<typeof createCueController>

/** Later than this after a line's end nothing is repeated or paused any more. */
const END_WINDOW_MS = 1500

/** What stands for longer is no speech but a title over several lines. */
const LONGEST_SPOKEN_MS = 30_000

/** Players may stop or land a little before the place that was meant. */
const EARLY_MS = 50

/**
 * Follows the player from line to line and, once told to, repeats lines and pauses at their ends.
 * It only acts when `tick` is called.
 */
export function createCueController(
  cues: readonly Pick<Cue, 'begin' | 'end'>[],
  driver: PlaybackDriver,
  options: PlaybackOptions,
) {
  let autoPause = false
  let hold = false
  let repeat = false
  let plays = 1
  /** The places of the lines that alone are to be heard, in their order. */
  let chosen: readonly number[] | null = null

  let index = -1
  let repeatsBegun = 0
  /** The player was paused or sent back at this end of the line, and may pass it now. */
  let isEndDone = false
  /** It was paused there, and stays the current line until it plays again, whatever is set meanwhile. */
  let isHeldAtEnd = false
  let gapTimer: ReturnType<typeof setTimeout> | null = null
  let pass = -1
  /** Once the item has ended: many a last line is written as longer than the sound. */
  let itemEndMs = Number.POSITIVE_INFINITY

  const isLastPass = () => !repeat || repeatsBegun + 1 >= plays
  const stopsAtEnd = () =>
    !isEndDone && (!isLastPass() || autoPause || hold || chosen?.includes(index) === true)

  function isAtEnd(positionMs: number, earlyMs = 0): boolean {
    const cue = cues[index]
    if (!cue) return false
    const end = Math.min(cue.end, itemEndMs)
    return positionMs >= end - earlyMs && positionMs < end + END_WINDOW_MS
  }

  /** The player also tells lines, but the next one begins for it while this one is to be held. */
  function lineAt(positionMs: number): number {
    const line = lastBegun(cues, positionMs)
    const cue = cues[index]
    if (!cue) return line
    const { begin, end } = cue
    const isJustBefore = positionMs < begin && positionMs >= begin - EARLY_MS
    // Of lines that begin together, the user has chosen this one.
    const isTogether = line > index && cues[line]!.begin < Math.min(begin + EARLY_MS, end)
    return isJustBefore || isTogether ? index : line
  }

  function startOver() {
    repeatsBegun = 0
    isEndDone = false
  }

  function enter(next: number) {
    index = next
    isHeldAtEnd = false
    startOver()
    options.onIndex(next)
  }

  function leaveGap() {
    if (gapTimer !== null) clearTimeout(gapTimer)
    gapTimer = null
  }

  function moveTo(target: number) {
    const cue = cues[target]
    if (!cue) return
    leaveGap()
    driver.seek(cue.begin)
    isEndDone = false
    isHeldAtEnd = false
    driver.play()
    if (target !== index) enter(target)
  }

  function jump(target: number) {
    if (!chosen?.includes(target)) chosen = null
    if (cues[target]) startOver()
    moveTo(target)
    tellPass()
  }

  function repeatLine() {
    repeatsBegun++
    const { begin, end } = cues[index]!
    const gapMs = options.repeatGap * (Math.min(end, itemEndMs) - begin)
    if (gapMs <= 0) {
      moveTo(index)
      return
    }
    isEndDone = true
    isHeldAtEnd = true
    driver.pause()
    options.onGap()
    gapTimer = setTimeout(endGap, gapMs)
  }

  function endGap() {
    if (isHeldAtEnd && isAtEnd(driver.now(), EARLY_MS)) moveTo(index)
    else {
      // The user has moved on to another place meanwhile.
      leaveGap()
      driver.play()
    }
  }

  function settle() {
    isEndDone = true
    isHeldAtEnd = true
    driver.pause()
    options.onSettled(index)
  }

  function goOnElsewhere(): boolean {
    const goesOn = options.onChosenHeard()
    if (goesOn) driver.pause()
    return goesOn
  }

  const nextChosen = () => chosen?.find(line => line > index)
  const prevChosen = () => chosen?.findLast(line => line < index)

  function endLine() {
    const next = nextChosen()
    if (!isLastPass()) repeatLine()
    else if (autoPause || hold) settle()
    else if (next !== undefined) jump(next)
    else {
      settle()
      options.onChosenHeard()
    }
  }

  /** Others may begin to speak before the line is over. Who wants to stop at its end hears it whole. */
  function isStillSpoken(positionMs: number): boolean {
    const cue = cues[index]
    if (!cue || cue.end - cue.begin > LONGEST_SPOKEN_MS || !stopsAtEnd()) return false
    return positionMs >= cue.begin && positionMs < cue.end
  }

  /** After a pause at a line's end, the next one is heard whole as well if it had begun by then. */
  function hasBegunBefore(line: number): boolean {
    const next = cues[index + 1]
    return isHeldAtEnd && line > index && next!.begin < cues[index]!.end - EARLY_MS
  }

  /** Who goes on after a pause at the end of a chosen line hears the next of them. */
  function goOnChosen(): boolean {
    if (!isHeldAtEnd || !chosen?.includes(index)) return false
    const next = nextChosen()
    if (next !== undefined) jump(next)
    else if (!goOnElsewhere()) {
      chosen = null
      return false
    }
    return true
  }

  function tellPass() {
    const now = repeat && plays > 1 && index >= 0 ? repeatsBegun + 1 : 0
    if (now === pass) return
    pass = now
    options.onPass(pass)
  }

  /** A player that stands still when it is first followed may do so at the end of the line on show. */
  function beginAtShown(positionMs: number) {
    const line = options.shown()
    if (!cues[line] || positionMs < cues[line].begin - EARLY_MS) return
    index = line
    isEndDone = isAtEnd(positionMs, EARLY_MS)
    isHeldAtEnd = isEndDone
  }

  function follow() {
    const positionMs = driver.now()
    const paused = driver.paused()
    if (index < 0 && paused) beginAtShown(positionMs)
    if (!isAtEnd(positionMs, EARLY_MS)) {
      isEndDone = false
      isHeldAtEnd = false
    }
    // Whoever studies the line and presses play on their headphones wants to hear it again.
    if (hold && isHeldAtEnd && !paused) return moveTo(index)
    if (isAtEnd(positionMs) && !paused && stopsAtEnd()) return endLine()
    if (!paused && goOnChosen()) return
    // Paused at its end, a line stays the current one although the next may have begun.
    const stays = paused ? hold || isHeldAtEnd : isStillSpoken(positionMs)
    const line = lineAt(positionMs)
    if (line < 0 || line === index || stays) return
    if (!chosen?.includes(line)) chosen = null
    if (hasBegunBefore(line)) {
      jump(index + 1)
      return
    }
    enter(line)
    // Whoever goes to the silence after a line hears on from there.
    isEndDone = cueAt(cues, positionMs) < 0
  }

  return {
    tick() {
      if (gapTimer !== null && driver.paused()) return
      // Whoever presses play during the gap wants to go on.
      leaveGap()
      follow()
      tellPass()
    },

    /** The item has played to its end. True when the controller sees to what comes now. */
    itemEnded(): boolean {
      itemEndMs = driver.now()
      if (!isAtEnd(itemEndMs) || !stopsAtEnd()) return chosen !== null && goOnElsewhere()
      // At its very end a player begins anew when told to go on; from here it ends once more.
      driver.seek(itemEndMs - EARLY_MS / 2)
      endLine()
      tellPass()
      return true
    },

    prev: () =>
      jump(prevChosen() ?? Math.max(0, index >= 0 ? index - 1 : prevCueIndex(cues, driver.now()))),
    replay: () => jump(Math.max(0, index >= 0 ? index : nextCueIndex(cues, driver.now()))),
    next() {
      const next = nextChosen()
      if (chosen?.includes(index) && next === undefined && goOnElsewhere()) return
      jump(next ?? (index >= 0 ? index + 1 : nextCueIndex(cues, driver.now())))
    },
    jump,

    /** Null for all lines. */
    setChosen(lines: readonly number[] | null) {
      chosen = lines
    },
    chosen: () => chosen,

    setAutoPause(on: boolean) {
      autoPause = on
    },
    /** Like auto-pause; besides, the line stays the current one until the user goes to another. */
    setHold(on: boolean) {
      hold = on
    },
    setRepeat(on: boolean, count: RepeatCount | 'inf') {
      if (on !== repeat) startOver()
      repeat = on
      plays = playsOf(count)
      tellPass()
    },

    /** Whoever goes to a place just behind the line has not heard it to its end. */
    moved() {
      isEndDone = true
      isHeldAtEnd = false
    },

    standsAtEnd: () => isHeldAtEnd,

    /** The gap under way, if any, doesn't end by itself. */
    stayPaused: leaveGap,

    /** Ends a gap at once, so that no player stays paused in one that nobody ends. */
    stop() {
      if (gapTimer !== null) endGap()
    },
  }
}
