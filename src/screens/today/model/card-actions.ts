import { dismiss, undismiss } from '@/core/db/accessors/dismissed'
import { notifyTable } from '@/core/db/live-tables'
import { db } from '@/core/db/open'
import type { HideKey } from '../today-ui'

export function hideCard({ key, kind }: HideKey): void {
  dismiss(db, key, kind)
  notifyTable('dismissed')
}

export function undoHide({ key }: HideKey): void {
  undismiss(db, key)
  notifyTable('dismissed')
}
