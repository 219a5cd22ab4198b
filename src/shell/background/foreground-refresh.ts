import { db } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { afterRefresh } from '@/feeds/auto-prep/after-refresh'
import { PAUSE_MS, refreshAll } from '@/feeds/refresh/refresh'
import { onFront } from '@/platform/app-state'
import { combineCleanups } from '@/platform/combine-cleanups'
import { network } from '@/platform/network'
import { traced } from '../start/startup-trace'
import { useRoutine } from '../use-routine'
import { warmUpIndex } from './index-warm-up'

/** Delays the refresh so that it doesn't slow down the first screens. */
export const DEFER_MS = 4000
/** Sources fetched more recently than this are skipped. */
export const FRESH_MS = 30 * 60_000

let isRefreshing = false

/**
 * Refreshes the subscriptions after the start, whenever the app comes to the foreground, and when
 * the network returns.
 */
export const useForegroundRefresh = () => useRoutine(startRefreshing)

export function startRefreshing(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  function refreshSoon(): void {
    if (isRefreshing) return
    timer ??= setTimeout(() => {
      timer = undefined
      void refresh()
    }, DEFER_MS)
  }
  refreshSoon()
  return combineCleanups(onFront(refreshSoon), network.onReturn(refreshSoon), () =>
    clearTimeout(timer),
  )
}

async function refresh(): Promise<void> {
  isRefreshing = true
  try {
    const options = { concurrency: 1, freshMs: FRESH_MS, pauseMs: PAUSE_MS }
    await traced('刷新全部订阅', () => refreshAll(db, options))
    await warmUpIndex()
    await traced('刷新后的处理', async () => afterRefresh({ foreground: true }))
  } catch (error) {
    console.warn('[Tavolin] 刷新订阅没做成：', logReason(error))
  }
  isRefreshing = false
}
