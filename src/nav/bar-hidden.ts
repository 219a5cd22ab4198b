import { createStore } from '@/core/state/create-store'

type BarHidden = {
  hidden: boolean
  set(hidden: boolean): void
}

/** Takes the bottom bar away while a sheet of the page needs its place. */
export const useBarHidden = createStore<BarHidden>('nav.barHidden', set => ({
  hidden: false,
  set: hidden => set(state => (state.hidden === hidden ? state : { hidden })),
}))
