import { isRecord } from '@/core/is-record'
import { PRESET_FLOWS } from '@/core/settings/flow-model'
import type { Kind } from './local-rows'

// A row of settings and a study flow have parts that two devices may change at the same time.

export const isMerged = (kind: Kind): boolean => kind === 'setting' || kind === 'flow'

/** What every device has before it first hears of a row. */
export const firstValue = (kind: Kind, key: string): unknown =>
  (kind === 'flow' && PRESET_FLOWS.find(({ id }) => id === key)) || null

/** A show that lies in no folder may say so, or not be mentioned yet. */
const isSame = (a: unknown, b: unknown) => JSON.stringify(a ?? null) === JSON.stringify(b ?? null)

type Parts = Record<string, unknown>

/** The folders of the subscriptions are a list; each is known by its id. */
function partsOf(value: unknown): Parts | null {
  if (isRecord(value)) return value
  const isListOfIds = Array.isArray(value) && value.every(one => isRecord(one) && one.id)
  return isListOfIds ? Object.fromEntries(value.map(one => [String(one.id), one])) : null
}

/**
 * Brings together what has become of `base`, the last that both knew. The later change counts only
 * for a part that both have changed, and no change is lost to a deletion. Of `tried`, which may have
 * got to the others in the meantime, they know what they have.
 */
export function mergeRow(
  base: unknown,
  mine: unknown,
  theirs: unknown,
  isMineLater: boolean,
  tried: unknown = base,
): unknown {
  if (isSame(mine, base)) return theirs
  if (isSame(theirs, base) || isSame(theirs, tried) || !isRecord(theirs)) return mine
  if (!isRecord(mine)) return theirs
  const [before, sent] = [base, tried].map(one => (isRecord(one) ? one : {})) as [Parts, Parts]
  return mergeParts(before, mine, theirs, isMineLater, sent)
}

function mergeParts(
  base: Parts,
  mine: Parts,
  theirs: Parts,
  isMineLater: boolean,
  tried: Parts,
): Parts {
  const parts = Object.keys({ ...theirs, ...mine }).map(name => {
    const [was, here, there] = [base[name], mine[name], theirs[name]]
    if (isSame(here, was)) return [name, there]
    if (isSame(there, was) || isSame(there, tried[name])) return [name, here]
    const [before, ours, others] = [partsOf(was) ?? {}, partsOf(here), partsOf(there)]
    if (!ours || !others) return [name, isMineLater ? here : there]
    const merged = mergeParts(before, ours, others, isMineLater, partsOf(tried[name]) ?? {})
    if (!Array.isArray(here)) return [name, merged]
    const [later, earlier] = isMineLater ? [ours, others] : [others, ours]
    const isEarlierOrder = isReordered(before, earlier) && !isReordered(before, later)
    const order = isEarlierOrder ? earlier : later
    return [name, Object.keys({ ...order, ...merged }).flatMap(id => merged[id] ?? [])]
  })
  return Object.fromEntries(parts.filter(([, value]) => value !== undefined))
}

const isReordered = (before: Parts, after: Parts) =>
  !isSame(
    Object.keys(before).filter(id => id in after),
    Object.keys(after).filter(id => id in before),
  )
