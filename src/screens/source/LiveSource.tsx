import { useNavigation } from 'expo-router'
import { useEffect, useEffectEvent, useState } from 'react'
import { useDayNow } from '@/core/day-now'
import type { SourceKey } from '@/core/db/keys'
import { logKey, logReason } from '@/core/net/net-error'
import {
  browsePreview,
  refreshBrowsedIfStale,
  subscribedKeyOf,
  subscribePreview,
} from '@/feeds/source/actions'
import { useLiveSource } from '@/feeds/source/use-source'
import { noticeSubscribeFailure } from '@/feeds/subscribe/failure-text'
import type { ScreenCode } from '@/nav/codes'
import { markPrivate } from '@/nav/private-params'
import { useRetryOnReturn } from '@/platform/network/use-retry'
import { Missing } from './Missing'
import { SourcePage } from './SourcePage'

type Props = {
  /** A source's key, or the id of a show that is only looked at. */
  id: string
  requested: ScreenCode | null
  asksAtStart: boolean
}

/** The page of a source of the user's own, or of a show that could become one. */
export function LiveSource({ id, requested, asksAtStart }: Props) {
  const navigation = useNavigation<{ setParams(params: { id: string }): void }>()
  const now = useDayNow()
  const [attempt, setAttempt] = useState(0)
  const { view, status } = useLiveSource(id, now, attempt)
  const isThere = view !== null
  const retry = () => setAttempt(attempt + 1)
  useRetryOnReturn(status === 'failed', retry)

  /** In the page's address too, so that it is found again by the source's key. */
  function settleOn(key: SourceKey): void {
    if (key !== id) navigation.setParams({ id: markPrivate(key) })
  }

  const onStored = useEffectEvent(settleOn)
  useEffect(() => {
    if (!isThere) return
    let isWanted = true
    keepShow(id)
      .then(key => isWanted && onStored(key))
      .catch(error => console.warn('[Tavolin] 没订的节目没存进库：', logKey(id), logReason(error)))
    return () => {
      isWanted = false
    }
  }, [id, isThere])

  if (!view) return <Missing requested={requested} status={status} onRetry={retry} />
  const subscribe = () =>
    subscribePreview(id).then(settleOn, error => noticeSubscribeFailure(error, view.url))
  return (
    <SourcePage
      view={view}
      requested={requested}
      asksAtStart={asksAtStart}
      onSubscribe={view.subscribed ? undefined : subscribe}
    />
  )
}

/** Stores a show that is looked at, and renews what was stored so before. */
async function keepShow(id: string): Promise<SourceKey> {
  const key = subscribedKeyOf(id) ?? (await browsePreview(id))
  if (key) return key
  void refreshBrowsedIfStale(id)
  return id
}
