import { createStore } from '@/core/state/create-store'
import type { SyncStatus } from './sync/sync'

export type SyncState = {
  status: SyncStatus
  /** The account's switch for syncing video lines. */
  lines: boolean
}

export const useSync = createStore<SyncState>('sync', () => ({
  status: { state: 'off', lastSyncedAt: null },
  lines: false,
}))
