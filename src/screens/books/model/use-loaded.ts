import { useEffect, useEffectEvent, useState } from 'react'
import { type BookFailure, failureOf } from '@/books/service/failure'

export type Loaded<T> =
  | { state: 'loading' }
  | { state: 'failed'; failure: BookFailure; retry: () => void }
  | { state: 'ready'; value: T }

type Answer<T> = { key: string; value: T } | { key: string; failure: BookFailure }

/**
 * Returns the result of `load` for a key, which is called once per key. Idle while the key is null.
 */
export function useLoaded<T>(key: string | null, load: () => Promise<T>): Loaded<T> {
  const [answer, setAnswer] = useState<Answer<T> | null>(null)
  const start = useEffectEvent(load)
  const isLoaded = key === null || answer?.key === key
  useEffect(() => {
    if (key === null || isLoaded) return
    let isLatest = true
    const show = (next: Answer<T>) => isLatest && setAnswer(next)
    start().then(
      value => show({ key, value }),
      error => show({ key, failure: failureOf(error) }),
    )
    return () => {
      isLatest = false
    }
  }, [key, isLoaded])
  if (!answer || answer.key !== key) return { state: 'loading' }
  if ('value' in answer) return { state: 'ready', value: answer.value }
  return { state: 'failed', failure: answer.failure, retry: () => setAnswer(null) }
}
