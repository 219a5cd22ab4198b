import { isRecord } from '@/core/is-record'
import { PRESET_FLOWS } from '@/core/settings/flow-model'
import type { Kind } from './local-rows'

// A row of settings and a study flow have parts that two devices may change at the same time.

export const isMerged = (kind: Kind): boolean => kind === 'setting' || kind === 'flow'

/** What every device has before it first hears of a row. */
export const firstValue = (kind: Kind, key: string): unknown =>
  (kind === 'flow' && PRESET_FLOWS.find(({ id }) => id === key)) || null

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/**
 * Brings together what has become of `base`, the last that both knew. The later change counts only
 * for a part that both have changed, and no change is lost to a deletion.
 */
export function mergeRow(
  base: unknown,
  mine: unknown,
  theirs: unknown,
  isMineLater: boolean,
): unknown {
  if (isSame(mine, base)) return theirs
  if (isSame(theirs, base) || !isRecord(theirs)) return mine
  if (!isRecord(mine)) return theirs
  const before = isRecord(base) ? base : {}
  const parts = Object.keys({ ...theirs, ...mine }).map(name => {
    const [was, here, there] = [before[name], mine[name], theirs[name]]
    const isHere = !isSame(here, was) && (isMineLater || isSame(there, was))
    return [name, isHere ? here : there]
  })
  return Object.fromEntries(parts.filter(([, value]) => value !== undefined))
}
