import { ITEM } from '@/core/state/demo-ids'

/** The list on the today page. */
export type HomeFigures = {
  /** Number of all unread items, of which the list shows only some. */
  unreadTotal: number
  newSavedCount: number
  continueKeys: string[]
  unreadKeys: string[]
}

export const HOME: HomeFigures = {
  unreadTotal: 23,
  newSavedCount: 6,
  continueKeys: [ITEM.ep128, ITEM.sento, ITEM.tokyoWeek],
  unreadKeys: [ITEM.ep131, ITEM.tonari58, ITEM.gyomu, ITEM.veranda, ITEM.news1025, ITEM.kansai45],
}
