import { flushSync } from 'react-dom'
import type { LaidOutLine } from './types'

type Watched = {
  /** What lines a text has in a view of that size; null while it isn't drawn. */
  read: (size: ResizeObserverSize) => LaidOutLine[] | null
  last: LaidOutLine[]
  report: (lines: LaidOutLine[]) => void
}

const texts = new Map<Element, Watched>()

// Every reading happens here: the browser calls it after its own layout and before it paints, so
// no reading forces a layout, and what the lines lead to is painted together with them.
const layouts = new ResizeObserver(entries => {
  const reports: (() => void)[] = []
  for (const { target, borderBoxSize } of entries) {
    const text = texts.get(target)
    const lines = text?.read(borderBoxSize[0]!)
    if (!text || !lines || isSame(lines, text.last)) continue
    text.last = lines
    reports.push(() => text.report(lines))
  }
  if (reports.length === 0) return
  flushSync(() => {
    for (const report of reports) report()
  })
})

document.fonts.addEventListener('loadingdone', () => [...texts.keys()].forEach(readAgain))

/** For a text that may have changed its lines within the same size. */
export function readAgain(view: Element) {
  if (!texts.has(view)) return
  // An observer reports each element anew at the next layout after it was asked for it.
  layouts.unobserve(view)
  layouts.observe(view)
}

export function watchLines(
  view: HTMLElement,
  { read, report }: Pick<Watched, 'read' | 'report'>,
): () => void {
  texts.set(view, { read, last: [], report })
  layouts.observe(view)
  return () => {
    texts.delete(view)
    layouts.unobserve(view)
  }
}

function isSame(a: LaidOutLine[], b: LaidOutLine[]): boolean {
  return (
    a.length === b.length && a.every((line, i) => line.text === b[i]!.text && line.x === b[i]!.x)
  )
}
