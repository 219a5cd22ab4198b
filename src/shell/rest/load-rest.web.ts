import { laterScript } from '../later-script'

export type Rest = typeof import('./rest')

export const rest = laterScript<Rest>(() => import('./rest'))

// Whoever opens the app at another page than the first ones waits for it.
const isFirstPage = /^\/((\(tabs\)\/\(today\)\/)?today|onboarding)?$/.test(location.pathname)
if (!isFirstPage) rest.load().catch(() => {})
