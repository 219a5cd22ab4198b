import { laterScript } from '../later-script'

export type Rest = typeof import('./rest')

export const rest = laterScript<Rest>(() => import('./rest'))

// Whoever opens the app at another page than the first ones waits for it. What fetches scripts is
// there once this one has run to its end.
const isFirstPage = /^\/((\(tabs\)\/\(today\)\/)?today|onboarding)?$/.test(location.pathname)
if (!isFirstPage)
  Promise.resolve()
    .then(rest.load)
    .catch(() => {})
