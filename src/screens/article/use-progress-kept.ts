import { useEffect, useState } from 'react'
import type { ArticleActions, ArticleView } from './types'
import type { OwnUi } from './use-own-ui'

/** Who came for one row may read so many around it before their place moves there. */
const VISIT_ROWS = 5

type Keeping = {
  view: ArticleView
  actions: ArticleActions
  index: number
  ui: OwnUi
  isStudy: boolean
  /** The row that the article was opened for. */
  lineAtStart: number | undefined
}

/**
 * Keeps the current row as the user's place, or how far they have read on from it. Whoever only
 * reads an article is done with it when its end was on the screen.
 */
export function useProgressKept(keeping: Keeping) {
  const { view, actions, index, ui, isStudy, lineAtStart } = keeping
  const { key, lines, summaryOnly } = view
  const { progress } = actions
  const isLast = isStudy && lines.length > 0 && index === lines.length - 1
  // What is done stays so until the user studies another row.
  const [doneAt, setDoneAt] = useState(view.done ? index : null)
  if (!isStudy && doneAt !== null && doneAt !== index) setDoneAt(index)
  // The only row is no sign that anything was read.
  const isDone = doneAt === index || (isLast && (lines.length > 1 || ui.heard.includes(index)))
  const [visited, setVisited] = useState(view.startLine > 0 || view.done ? lineAtStart : undefined)
  const isVisit = visited !== undefined && Math.abs(index - visited) <= VISIT_ROWS
  if (visited !== undefined && !isVisit) setVisited(undefined)
  // Who only opens an article as paragraphs has no place in it yet.
  const isBegun = isStudy || index > 0 || doneAt !== null
  const isKept = ui.isOwn && !summaryOnly && isBegun && !isVisit
  const [read, setRead] = useState({ from: index, to: index })
  const hasReadOn = read.from === index && !isDone && visited === undefined
  const row = hasReadOn ? read.to : index
  const begin = lines[row]?.cue.begin ?? 0
  useEffect(() => {
    if (isKept) progress?.(key, row, begin, isDone)
  }, [progress, key, row, begin, isDone, isKept])

  return {
    /** The end of the text is on the screen. */
    reachEnd() {
      if (!summaryOnly && lines.length > 0) setDoneAt(index)
    },
    /** Another row is read than the current one, or with null that one again. */
    readTo: (row: number | null) => setRead({ from: index, to: row ?? index }),
  }
}
