import { laterScript } from '../later-script'

export type Rest = typeof import('./rest')

export const rest = laterScript<Rest>(() => import('./rest'))

// Starts loading at once if the app is opened at a page that is in this chunk.
const isFirstPage = /^\/((\(tabs\)\/\(today\)\/)?today|onboarding)?$/.test(location.pathname)
if (!isFirstPage) rest.load().catch(() => {})
