import { laterPart } from '@/core/later-part'
import type { Rest, RestLoader } from './types'

const { now, come, bring } = laterPart<Rest>()

let loading: Promise<Rest> | null = null

function load(): Promise<Rest> {
  loading ??= import('./rest').then(
    loaded => {
      bring(loaded)
      return loaded
    },
    error => {
      loading = null
      throw error
    },
  )
  return loading
}

// Whoever opens the app at another page than the first ones waits for it. What fetches scripts is
// there once this one has run to its end.
const isFirstPage = /^\/((\(tabs\)\/\(today\)\/)?today|onboarding)?$/.test(location.pathname)
if (!isFirstPage)
  Promise.resolve()
    .then(load)
    .catch(() => {})

export const rest: RestLoader = { now, load, come }
