import { createStore } from '@/core/state/create-store'

type BarHidden = {
  hidden: boolean
  set(hidden: boolean): void
}

/** Hides the bottom bar while a sheet of the page needs its space. */
export const useBarHidden = createStore<BarHidden>('nav.barHidden', set => ({
  hidden: false,
  set: hidden => set(state => (state.hidden === hidden ? state : { hidden })),
}))
