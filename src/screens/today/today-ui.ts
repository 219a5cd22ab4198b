import { createUserStore } from '@/core/state/create-store'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'

export type TodayView = 'list' | 'feed'
export type FeedScope = 'rec' | 'subs'
export type FeedFilter = 'all' | 'episode' | 'video' | 'article'

/** A hidden card, or all cards of a show. */
export type HideKey = { key: string; kind: 'item' | 'show' }

type TodayUi = {
  view: TodayView
  /**
   * With recommendations, or what the subscriptions brought; null until the user chooses, for the
   * one that the settings name.
   */
  scope: FeedScope | null
  filter: FeedFilter
  /** The card whose menu is open. */
  menu: string | null
  /** In the designed screens; the user's own are in the database. */
  hidden: readonly HideKey[]
  /** What the toast offers to undo. */
  lastHide: { hide: HideKey; text: string } | null
  /** Cards subscribed to since the start. */
  subscribed: readonly string[]
  liveLayout: Readonly<Record<FeedScope, TodayView>>
  /** Everything was marked read. */
  allRead: boolean
  /** Offers to undo that. */
  toast: boolean
}

export type TodayUiState = TodayUi & {
  setView(view: TodayView): void
  setScope(scope: FeedScope): void
  setFilter(filter: FeedFilter): void
  openMenu(card: string | null): void
  setLiveLayout(scope: FeedScope, layout: TodayView): void
  hide(hide: HideKey, text: string, persist: boolean): void
  unhide(): void
  dropLastHide(): void
  markSubscribed(card: string): void
  markAllRead(): void
  undo(): void
  hideToast(): void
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
  view: 'list',
  scope: null,
  filter: 'all',
  menu: null,
  hidden: [],
  lastHide: null,
  subscribed: [],
  liveLayout: { rec: 'feed', subs: 'list' },
  allRead: false,
  toast: false,
  ...keptOverReload<Chosen>(CHOSEN),

  setView: view => set(state => (state.view === view ? state : { view, menu: null })),
  setScope: scope => set({ scope }),
  setFilter: filter => set({ filter }),
  openMenu: menu => set({ menu }),
  setLiveLayout: (scope, layout) =>
    set(({ liveLayout }) => ({ liveLayout: { ...liveLayout, [scope]: layout }, menu: null })),

  hide: (hide, text, persist) =>
    set(({ hidden }) => ({
      menu: null,
      lastHide: { hide, text },
      hidden: persist ? [...hidden, hide] : hidden,
    })),
  unhide: () =>
    set(({ hidden, lastHide }) => {
      const last = lastHide?.hide
      const isLast = ({ key, kind }: HideKey) => key === last?.key && kind === last.kind
      return { lastHide: null, hidden: hidden.filter(entry => !isLast(entry)) }
    }),
  dropLastHide: () => set({ lastHide: null }),

  markSubscribed: card =>
    set(state =>
      state.subscribed.includes(card) ? state : { subscribed: [...state.subscribed, card] },
    ),

  markAllRead: () => set({ allRead: true, toast: true }),
  undo: () => set({ allRead: false, toast: false }),
  hideToast: () => set({ toast: false }),
}))
