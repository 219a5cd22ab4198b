import { targetOf } from '@/feeds/notifications/note'
import { go } from '@/nav/navigate-ops'
import { notifications } from '@/platform/notifications'
import type { NotificationTap } from '@/platform/notifications/types'
import { useRoutine } from './use-routine'

/** Opens what a tapped notification is about. */
export const useNotificationTaps = () => useRoutine(startTaps)

const startTaps = () => notifications.onTap(openNotification)

export function openNotification({ data }: NotificationTap): void {
  const target = targetOf(data)
  if (target) go(target.code, { id: target.id })
}
