import { type LaterPart, laterPart } from '@/core/later-part'

/** A part of the app that is a script of its own in browsers. */
export type LaterScript<T> = Pick<LaterPart<T>, 'now' | 'come'> & {
  /** Has it come, if it doesn't yet. Fails without a network; the next call tries again. */
  load(): Promise<T>
}

declare global {
  /** The bundler's own way to a script, each of which it fetches once. */
  var __loadBundleAsync: ((path: string) => Promise<void>) | undefined
}

/** What all these scripts build on, and the first of them beside it. The build names both in the page. */
async function loadNext(): Promise<void> {
  const links = [...document.querySelectorAll('link[rel=next-script]')]
  await Promise.all(
    links.map(link => globalThis.__loadBundleAsync?.(link.getAttribute('href') ?? '')),
  )
}

/** `fetchScript` imports it. */
export function laterScript<T>(fetchScript: () => Promise<T>): LaterScript<T> {
  const { now, come, bring } = laterPart<T>()
  let loading: Promise<T> | null = null
  return {
    now,
    come,
    load() {
      loading ??= loadNext()
        .then(fetchScript)
        .then(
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
    },
  }
}
