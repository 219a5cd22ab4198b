import { useCallback, useSyncExternalStore } from 'react'
import {
  activeBlock,
  blockAtTimes,
  blockStarts,
  blockStartsAtTimes,
  blockWeight,
  lastSpokenBlock,
  type TimedLine,
} from '@/analysis/block-timing'
import type { StudyCue } from '@/analysis/item-study'
import type { ItemKey } from '@/core/db/keys'
import { useSettings } from '@/core/settings/settings'
import { speedOf } from '@/playback/core/live-transport'
import { usePlayback } from '@/playback/core/playback-store'

// The player tells its position a few times a second. In between, the light moves on at the
// moment at which each word begins.

/** The light runs ahead of the sound by this much of it, as eyes are slower than ears. */
const LEAD_MS = 110
/** How long the position is guessed after a report. */
const GUESS_MS = 500
/** For lines that don't know when their letters are spoken. */
const MS_PER_KANA = 130

const speedNow = () => speedOf(useSettings.getState().s.speed)

/** Where the sound stood, and when. */
let clock = { ms: 0, at: 0 }

const guessedMs = () => clock.ms + Math.min(GUESS_MS, Date.now() - clock.at) * speedNow()

usePlayback.subscribe((now, before) => {
  const hasJumped =
    now.itemKey !== before.itemKey ||
    now.playing !== before.playing ||
    now.positionMs < before.positionMs
  if (!hasJumped && now.positionMs === before.positionMs) return
  // The light doesn't go back where the guess was ahead of the report.
  const ahead = hasJumped ? 0 : Math.min(guessedMs() - now.positionMs, GUESS_MS * speedNow())
  clock = { ms: now.positionMs + Math.max(0, ahead), at: Date.now() }
})

/**
 * The place of the word that is being spoken. Null while the item doesn't play, unless the line is
 * `held` as it was when it was paused.
 */
export function spokenWord(
  itemKey: ItemKey | null,
  cue: StudyCue | null,
  held: boolean,
): number | null {
  const { itemKey: loadedKey, playing, positionMs } = usePlayback.getState()
  if (!cue || loadedKey !== itemKey || (!playing && !held)) return null
  return wordAt(cue, playing ? guessedMs() + LEAD_MS * speedNow() : positionMs)
}

export function useSpokenWord(...line: Parameters<typeof spokenWord>): number | null {
  const [, cue] = line
  const follow = useCallback((show: () => void) => followWords(cue, show), [cue])
  return useSyncExternalStore(follow, () => spokenWord(...line))
}

/** Calls `show` at each report of the player, and in between whenever a word begins. */
export function followWords(cue: StudyCue | null, show: () => void): () => void {
  const starts = cue ? startsOf(cue) : []
  let timer: ReturnType<typeof setTimeout> | undefined

  function look() {
    clearTimeout(timer)
    show()
    const speed = speedNow()
    const litMs = guessedMs() + LEAD_MS * speed
    const next = starts.find(start => start > litMs)
    if (!usePlayback.getState().playing || next === undefined) return
    const waitMs = Math.ceil((next - litMs) / speed)
    if (Date.now() + waitMs <= clock.at + GUESS_MS) timer = setTimeout(look, waitMs)
  }

  look()
  const unsubscribe = usePlayback.subscribe(look)
  return () => {
    unsubscribe()
    clearTimeout(timer)
  }
}

/** When each word of a line begins, and at the end the line's own end. */
export function startsOf(cue: StudyCue): number[] {
  const line = timedLine(cue)
  const { blocks } = cue.analysis
  return blockStartsAtTimes(line, blocks) ?? blockStarts(line, blocks.map(blockWeight), MS_PER_KANA)
}

/** The block that is spoken at a position; before and after the line, its first and its last. */
export function wordAt(cue: StudyCue, positionMs: number): number {
  const line = timedLine(cue)
  const { blocks } = cue.analysis
  const ms = Math.min(Math.max(positionMs, cue.begin), cue.end)
  const last = lastSpokenBlock(blocks)
  const word =
    blockAtTimes(ms, line, blocks, last) ??
    activeBlock(ms, line, blocks.map(blockWeight), MS_PER_KANA, true, last)
  return Math.max(0, word)
}

/** The times of letters count in the written line. */
const timedLine = ({ begin, end, text, kanjiLine, times }: StudyCue): TimedLine => ({
  begin,
  end,
  text: kanjiLine ?? text,
  ...(times && { times }),
})
