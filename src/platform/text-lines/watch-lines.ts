import { flushSync } from 'react-dom'
import { type LineLimit, readLines } from './read-lines'
import type { LaidOutLine } from './types'

type Watched = {
  limit: LineLimit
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
    const lines = text && readLines(target as HTMLElement, borderBoxSize[0]!.inlineSize, text.limit)
    if (!lines || isSame(lines, text.last)) continue
    text.last = lines
    reports.push(() => text.report(lines))
  }
  if (reports.length === 0) return
  flushSync(() => {
    for (const report of reports) report()
  })
})

// A new text may break differently within the same size.
const contents = new MutationObserver(records => {
  const changed = new Set<Element>()
  for (const { target } of records) {
    const element = target instanceof Element ? target : target.parentElement
    for (let view = element; view; view = view.parentElement) {
      if (texts.has(view)) changed.add(view)
    }
  }
  changed.forEach(readAgain)
})

document.fonts.addEventListener('loadingdone', () => [...texts.keys()].forEach(readAgain))

/** An observer reports each element anew at the next layout after it was asked for it. */
function readAgain(view: Element) {
  layouts.unobserve(view)
  layouts.observe(view)
}

export function watchLines(
  view: HTMLElement,
  limit: LineLimit,
  report: (lines: LaidOutLine[]) => void,
): () => void {
  texts.set(view, { limit, last: [], report })
  layouts.observe(view)
  contents.observe(view, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['class', 'style', 'dir', 'lang'],
  })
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
