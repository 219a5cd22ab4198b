import { useMemo } from 'react'
import { speech } from '@/design/tokens'
import type { QuickQueueCard } from '@/scenes/data/quick'
import { useDemo } from '@/scenes/demo'
import type { FixtureWorld } from '@/scenes/fixtures'
import { orderedHits } from '@/ui/transcript/hits'
import { kindOf } from '../../points/item-pages'
import { MAX_LINES, type QuickPoint, type QuickRound } from '../quick-round'
import type { QuickMark } from '../quick-ui'

/** Identifies a point of the demo world's review by its content. */
export const demoKey = ({ cat, text, to }: { cat: string; text: string; to: string }): string =>
  [cat, text, to].join('|')

/** Returns the demo world's round for an item, or null if it has none. */
export const useDemoQuick = (itemKey: string): QuickRound | null => {
  const world = useDemo()
  return useMemo(() => demoQuick(world, itemKey), [world, itemKey])
}

export function demoQuick(world: FixtureWorld, itemKey: string): QuickRound | null {
  const quick = [world.quick, ...world.quickMore].find(round => round.itemKey === itemKey)
  const item = world.items.find(({ key }) => key === itemKey)
  if (!quick || !item) return null
  const study = world.studies.find(study => study.itemKey === itemKey)
  const cues = new Map(study?.cues.map(cue => [cue.index, cue]))
  const marks: Record<string, QuickMark> = {}
  for (const card of quick.queue) if (card.state !== 'todo') marks[demoKey(card)] = card.state

  return {
    itemKey,
    kind: kindOf(undefined, item.kind),
    demo: true,
    title: item.title,
    episodeNo: item.episodeNo ?? null,
    upTo: quick.upToCue,
    scope: 'seen',
    points: quick.queue.map(pointOf),
    eta: quick.etaLabel,
    cues,
    isHitOf: (hit, { key }) => demoKey(hit) === key,
    start: { index: quick.current, marks, elapsedSec: quick.result.elapsedSec || null },
  }

  function pointOf(card: QuickQueueCard): QuickPoint {
    const { cat, text, to, mean, written, ex, count, cue } = card
    const line = cues.get(cue)
    const hit = line && orderedHits(line).find(hit => demoKey(hit) === demoKey(card))
    const group = world.pointBooks[itemKey]?.groups.find(group => group.cat === cat)
    const { label } = speech[cat]
    return {
      key: demoKey(card),
      cat,
      stamp: label,
      catLabel: hit?.catLabel ?? group?.label ?? label,
      text,
      sample: text,
      to,
      mean,
      ...(written && { written }),
      ...(ex && { example: ex }),
      count,
      lines: card.cues.slice(0, MAX_LINES),
      line: cue,
    }
  }
}
