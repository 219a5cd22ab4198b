import { createUserStore } from '@/core/state/create-store'

type QueueSheet = {
  open: boolean
  set(open: boolean): void
}

/** Whether the play queue is open. */
export const useQueueSheet = createUserStore<QueueSheet>('queueSheet', set => ({
  open: false,
  set: open => set({ open }),
}))
