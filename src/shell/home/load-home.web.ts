import { laterScript } from '../later-script'

export type Home = typeof import('./home')

export const home = laterScript<Home>(() => import('./home'))

// What fetches scripts is there once this one has run to its end. The app is drawn after that.
Promise.resolve()
  .then(home.load)
  .catch(() => {})
