import { createStore } from './create-store'

/** The one toast on screen. */
export type Notice = {
  id: number
  text: string
  /** Distance from the bottom edge, in design pixels. */
  bottom?: number
}

export type NoticeState = {
  notice: Notice | null
  show(text: string, bottom?: number): void
  /** Does nothing when a newer notice has taken the place of `id`. */
  clear(id: number): void
}

// Outside the store: an id must stay new after a reset too, or the toast would not restart.
let lastId = 0

export const useNotice = createStore<NoticeState>('notice', set => ({
  notice: null,
  show(text, bottom) {
    lastId += 1
    set({ notice: { id: lastId, text, ...(bottom !== undefined && { bottom }) } })
  },
  clear: id => set(state => (state.notice?.id === id ? { notice: null } : state)),
}))

/** The sheet that says what a designed control would do where the feature isn't built. */
export type UndrawnState = {
  action: string | null
  open(action: string): void
  close(): void
}

export const useUndrawn = createStore<UndrawnState>('nav.undrawn', set => ({
  action: null,
  open: action => set({ action }),
  close: () => set({ action: null }),
}))
