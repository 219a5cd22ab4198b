import type { WorkNotification } from './types'

/** Null, because a browser needs no notification to let a page continue its work. */
export const workNotification: WorkNotification | null = null
