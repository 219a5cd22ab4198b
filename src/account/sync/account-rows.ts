import type { Db } from '@/core/db/database'
import { parseJson } from '@/core/db/stored-json'
import { isRecord } from '@/core/is-record'
import { holdsSecret } from '@/core/net/has-secret'
import { ServiceError } from '../service'
import type { Session } from '../session'
import { type AccountRow, accountsTime, type Change } from './changes'
import { isMerged } from './merge'
import type { SyncMemory } from './state'

const ITEMS = '/rest/v1/items'
const FLAGS = '/rest/v1/sync_flags'

/** On a slow line, many rows take longer than other answers may. */
const MANY_ROWS_MS = 60_000

export type AccountItem = AccountRow & { rev: number }
export type SentChange = Change & { rev: number }

/** A row as the service is told of it. */
type Item = { kind: string; key: string; value: unknown; updated_at: number }

/** What the account holds, over the service's REST front of Postgres. */
export function createAccountRows(db: Db, session: Session) {
  const insert = (items: readonly object[], ifThere: 'merge' | 'ignore') =>
    session.request('POST', `${ITEMS}?on_conflict=user_id,kind,key`, {
      headers: { Prefer: `resolution=${ifThere}-duplicates,return=representation` },
      body: items,
      timeoutMs: MANY_ROWS_MS,
    })

  /** Changes a row, unless it is another one than was seen, or there although none was seen. */
  function replace(item: Item, seenAt: number): Promise<unknown> {
    if (seenAt === 0) return insert([item], 'ignore')
    const { kind, key, ...body } = item
    const seen = { kind: `eq.${kind}`, key: `eq.${key}`, updated_at: `eq.${seenAt}` }
    return session.request('PATCH', `${ITEMS}?${new URLSearchParams(seen)}`, {
      headers: { Prefer: 'return=representation' },
      body,
    })
  }

  return {
    find: async (query: string) => readItems(await session.request('GET', `${ITEMS}?${query}`)),
    findMany: async (query: string) =>
      readItems(await session.request('GET', `${ITEMS}?${query}`, { timeoutMs: MANY_ROWS_MS })),
    replace: async (item: Item, seenAt: number) => readItems(await replace(item, seenAt)),
    /** Gives those that the account has taken over. A row that is to be merged goes alone. */
    async send(changes: readonly Change[]): Promise<SentChange[]> {
      const [first] = changes
      const reply = await (first && isMerged(first.kind)
        ? replace(toItem(first), accountsTime(db, first))
        : insert(changes.map(toItem), 'merge'))
      const accepted = new Map(readItems(reply).map(item => [nameOf(item), item.rev]))
      return changes.flatMap(change => {
        const rev = accepted.get(nameOf(change))
        return rev === undefined ? [] : { ...change, rev }
      })
    },
    dropLines: () => session.request('DELETE', `${ITEMS}?kind=eq.line`),
    /** The switch for the lines of videos; null where nobody has moved it. */
    linesSwitch: async () => readSwitch(await session.request('GET', FLAGS)),
    async setLinesSwitch({ on, at }: SyncMemory['lines']): Promise<void> {
      await session.request('POST', `${FLAGS}?on_conflict=user_id`, {
        headers: { Prefer: 'resolution=merge-duplicates' },
        body: { lines: on, updated_at: at },
      })
    },
  }
}

/** Postgres refuses a row with half a character or a NUL in it. In JSON they stand as "\ud83d". */
const withoutHalves = (json: string) =>
  json.replace(/\\(?:u0000|ud[89a-f]..|.)/gi, sign => (sign.length > 2 ? '\uFFFD' : sign))

export const nameOf = ({ kind, key }: { kind: string; key: string }) => `${kind} ${key}`

function toItem({ kind, key, value: text, at }: Change): Item {
  const value = parseJson(withoutHalves(text))
  const item = { kind, key, value, updated_at: at }
  // The words of a private feed travel without its address.
  if (kind !== 'word' || !holdsSecret(text) || !isRecord(value)) return item
  const { url, ...word } = value.word as Record<string, unknown>
  return { ...item, value: { ...value, word: { ...word, episodeId: '' } } }
}

function readItems(reply: unknown): AccountItem[] {
  if (!Array.isArray(reply)) throw new ServiceError('unavailable', 200)
  return reply.map(row => {
    const { kind, key, value, updated_at: at, rev } = isRecord(row) ? row : {}
    if (typeof kind !== 'string' || typeof key !== 'string' || !isCount(at) || !isCount(rev))
      throw new ServiceError('unavailable', 200)
    return { kind, key, value: value ?? null, at, rev }
  })
}

const isCount = (value: unknown): value is number => Number.isSafeInteger(value)

function readSwitch(reply: unknown): SyncMemory['lines'] | null {
  if (!Array.isArray(reply)) throw new ServiceError('unavailable', 200)
  const [row] = reply
  if (!isRecord(row) || typeof row.lines !== 'boolean' || !isCount(row.updated_at)) return null
  return { on: row.lines, at: row.updated_at }
}
