import { createUserStore } from '@/core/state/create-store'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'

export type TodayView = 'list' | 'feed'
export type FeedScope = 'rec' | 'subs'
export type FeedFilter = 'all' | 'episode' | 'video' | 'article'

/** A hidden card, or all cards of a show. */
export type HideKey = { key: string; kind: 'item' | 'show' }

type TodayUi = {
  /**
   * With recommendations, or what the subscriptions brought; null until the user chooses, for the
   * one that the settings name.
   */
  scope: FeedScope | null
  filter: FeedFilter
  /** The card whose menu is open. */
  menu: string | null
  /** What the toast offers to undo. */
  lastHide: { hide: HideKey; text: string } | null
  liveLayout: Readonly<Record<FeedScope, TodayView>>
}

export type TodayUiState = TodayUi & {
  setScope(scope: FeedScope): void
  setFilter(filter: FeedFilter): void
  openMenu(card: string | null): void
  setLiveLayout(scope: FeedScope, layout: TodayView): void
  offerUndo(hide: HideKey, text: string): void
  dropLastHide(): void
}

/** What the user has chosen to see. */
type Chosen = Pick<TodayUi, 'scope' | 'filter' | 'liveLayout'>

const CHOSEN = 'today'

export function useChosenOverReload(): void {
  const { scope, filter, liveLayout } = useTodayUi()
  useKeepOverReload(CHOSEN, { scope, filter, liveLayout } satisfies Chosen)
}

/** What the today tab shows, until the app ends. */
export const useTodayUi = createUserStore<TodayUiState>('todayUi', set => ({
  scope: null,
  filter: 'all',
  menu: null,
  lastHide: null,
  liveLayout: { rec: 'feed', subs: 'list' },
  ...keptOverReload<Chosen>(CHOSEN),

  setScope: scope => set({ scope }),
  setFilter: filter => set({ filter }),
  openMenu: menu => set({ menu }),
  setLiveLayout: (scope, layout) =>
    set(({ liveLayout }) => ({ liveLayout: { ...liveLayout, [scope]: layout }, menu: null })),

  offerUndo: (hide, text) => set({ menu: null, lastHide: { hide, text } }),
  dropLastHide: () => set({ lastHide: null }),
}))
