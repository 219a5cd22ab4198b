import { useEffect } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { matchesNativeLang } from '@/core/lang/packs'
import { useSettings } from '@/core/settings/settings'
import { useFrozen, useScene } from '@/core/state/frozen'
import { usePlayerRun } from '@/playback/core/player-run'
import { designedWord } from '../demo/demo-view'
import type { PlayerUi } from '../player-ui'
import type { PlayerProps, SpokenLine } from '../types'
import { isBehindSheet } from '../views/line-state'
import { currentPointOf, spokenTokens, zhReached } from './cue-part'
import { startsOf, useSpokenWord } from './karaoke'

/** The current line as it is being spoken. Draws its component anew with each word. */
export function useSpokenLine({ view, ui }: Pick<PlayerProps, 'view' | 'ui'>): SpokenLine {
  const { item, cue, demo, playback } = view
  const { karaokeMode, zhMode, nativeLang, studyLang, speed } = useSettings(({ s }) => s)
  const isScene = useScene()
  const liveWord = useSpokenWord(item.key, demo ? null : cue, isBehindSheet(ui))
  const demoWord = useDemoWord(view)
  const word = demo ? demoWord : liveWord

  const line = cue && `${item.key}:${cue.index}`
  const isReached = cue !== null && zhReached(cue, word)
  const isHeard = useHeard(line, isReached)
  if (!cue) return { tokens: [], currentPoint: null }

  const isNative = !demo && matchesNativeLang(cue.sourceLang ?? studyLang, nativeLang)
  const tokens = spokenTokens(cue, {
    word,
    selected: ui.overlay === 'lookup' ? lookedUpBlock(cue, ui) : null,
    byWord: karaokeMode === 'word' && !isNative,
  })
  const pace = !demo && playback.playing ? paceOf(cue, tokens, speed) : undefined
  const isWaiting = isScene && zhMode === 'afterCue' && !isReached && !isHeard
  return {
    tokens,
    currentPoint: currentPointOf(cue, word),
    ...(pace !== undefined && { pace }),
    ...(isWaiting && { zhWait: true }),
  }
}

function lookedUpBlock({ index, analysis }: StudyCue, { lookupWord, lookupPlace }: PlayerUi) {
  if (!lookupPlace) return analysis.blocks.findIndex(({ top }) => top === lookupWord)
  return lookupPlace.line === index ? lookupPlace.block : null
}

/** The demo world makes no sound; its designs show a word of their own. */
function useDemoWord({ item, cueIndex, playback: { playing } }: PlayerProps['view']) {
  const run = usePlayerRun(({ word }) => word)
  const isFrozen = useFrozen()
  const word = run ?? designedWord(item.key, cueIndex) ?? null
  if (playing) return word ?? 0
  return isFrozen ? word : null
}

/** Notes the line whose Chinese line was reached, until another one becomes current. */
function useHeard(line: string | null, isReached: boolean): boolean {
  const isHeard = usePlayerRun(({ heard }) => heard !== null && heard === line)
  useEffect(() => {
    const heard = isReached || isHeard ? line : null
    if (heard !== usePlayerRun.getState().heard) usePlayerRun.setState({ heard })
  }, [line, isReached, isHeard])
  return isHeard
}

/** For how long the words that are lit up now are spoken. */
function paceOf(cue: StudyCue, tokens: SpokenLine['tokens'], speed: number): number | undefined {
  if (cue.analysis.blocks.length === 0) return undefined
  const isGrouped = tokens.some(({ sense }) => sense)
  const isLit = ({ sense, state }: SpokenLine['tokens'][number]) =>
    isGrouped ? sense !== undefined : state === 'current'
  const starts = startsOf(cue)
  const from = starts[tokens.findIndex(isLit)]
  const to = starts[tokens.findLastIndex(isLit) + 1]
  return from === undefined || to === undefined ? undefined : (to - from) / Math.max(0.1, speed)
}
