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

/**
 * Has the browser fetch what the first pages need next, which the build names in the page. Nothing of
 * it runs yet.
 */
export function fetchAhead(): void {
  for (const link of document.querySelectorAll('link[rel|=next]')) {
    const ahead = link.cloneNode() as HTMLLinkElement
    ahead.rel = 'preload'
    document.head.append(ahead)
  }
}

/** What all these scripts build on, and the first of them beside it. */
async function loadNext(): Promise<void> {
  // What loads scripts is there once the first one has run to its end.
  await null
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
