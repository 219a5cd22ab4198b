import { type Placeholder, sql } from 'drizzle-orm'
import { useSettings } from '../settings/settings'
import { items } from './schema'

// Videos that a channel keeps for its paying members, which most users want hidden.

const MEMBERS_ONLY = /メンバー(シップ)?限定|メン限|members only|会员限定|會員限定/i

/** Where a channel's feed doesn't say, the title often does. */
export const saysMembersOnly = (title: string): boolean => MEMBERS_ONLY.test(title)

const isForAll = sql`${items.membersOnly} is not true`

/** For every query whose items are listed, counted or announced. */
export const isShown = () => (useSettings.getState().s.hideMembersOnly ? isForAll : undefined)

/** The same for a prepared query, which is told with each run whether to hide them. */
export const isShownUnless = (hides: Placeholder) => sql`(${isForAll} or not ${hides})`

/** For screens that read with such a query. */
export const useHidesMembersOnly = (): boolean => useSettings(({ s }) => s.hideMembersOnly)
