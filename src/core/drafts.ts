import { type Dispatch, type SetStateAction, useEffect, useState } from 'react'
import { isRecord } from './is-record'
import { createUserStore } from './state/create-store'
import { keepUserValue, userValue } from './user-values'

// What somebody is in the middle of typing. However they leave, by a wrong touch or with the app
// ended, it is there when they come back.

type Drafts = Readonly<Record<string, unknown>>

const KEY = 'drafts'
/** Keys are typed faster than the database needs to hear of them. */
const WRITE_AFTER_MS = 500

/** Null until the stored ones were read. */
const useDrafts = createUserStore<{ all: Drafts | null }>('drafts', () => ({ all: null }))

let waiting: ReturnType<typeof setTimeout> | undefined

function read(): Drafts {
  const { all } = useDrafts.getState()
  if (all) return all
  const stored = storedDrafts()
  useDrafts.setState({ all: stored })
  return stored
}

function storedDrafts(): Drafts {
  try {
    const stored = userValue(KEY)
    return isRecord(stored) ? stored : {}
  } catch {
    return {}
  }
}

/** At once, for the app may end soon. */
export function writeDrafts(): void {
  if (waiting === undefined) return
  clearTimeout(waiting)
  waiting = undefined
  const { all } = useDrafts.getState()
  try {
    // Those of a user who has left by now aren't written among the next one's.
    if (all) keepUserValue(KEY, all)
  } catch (error) {
    console.warn('[Tavolin] 没写完的内容没存下：', error)
  }
}

export const draftOf = <T>(name: string): T | null => (read()[name] as T | undefined) ?? null

/** Null once there is nothing left to keep. */
export function keepDraft(name: string, value: unknown): void {
  const { [name]: before = null, ...others } = read()
  if (value === before) return
  useDrafts.setState({ all: value === null ? others : { ...others, [name]: value } })
  waiting ??= setTimeout(writeDrafts, WRITE_AFTER_MS)
}

type DraftState<T> = [
  value: T,
  change: Dispatch<SetStateAction<T>>,
  /** It has been used, or given up. The page still shows it, and keeps what is changed from then on. */
  settle: () => void,
]

/** The state of a form, with which the next one of that name begins until it is settled. */
export function useDraft<T>(name: string, initial: T): DraftState<T> {
  const [empty] = useState(initial)
  const [value, change] = useState<T>(() => draftOf<T>(name) ?? initial)
  useEffect(() => keepDraft(name, value === empty ? null : value), [name, value, empty])
  return [value, change, () => keepDraft(name, null)]
}
