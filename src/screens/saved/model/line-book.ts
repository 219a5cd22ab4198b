import { useMemo, useState } from 'react'
import type { SpeechCat } from '@/analysis/rules/speech-cats'
import { removeLine } from '@/core/db/accessors/saved'
import { useSources } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { SavedLine } from '@/core/db/saved-records'
import { relTime } from '@/core/labels'
import { useScene, useTicker } from '@/core/state/frozen'
import { type ArtSpec, artOf } from '@/design/art/art-spec'
import { patchDemo, sel } from '@/scenes/demo'
import { catChips, groupsOf, type LineEntry, lineView, type SavedLineView } from './line-view'
import { useLineRecords } from './saved-records'

export const FRESH_SHOWN = 3
const ART_SIZE = 28
const MISSING: ArtSpec = { kind: 'missing', size: ART_SIZE }

/** The saved lines: the new ones, and those that were looked at since by their items. */
export function useLineBook(cat: 'all' | SpeechCat) {
  const isScene = useScene()
  const records = useLineRecords()
  const sources = useSources()
  const [now, setNow] = useState(Date.now)
  useTicker(() => setNow(Date.now()), 60_000)

  const entries = useMemo(
    () => records.map(({ line, demo }): LineEntry => ({ line, view: lineView(line, demo) })),
    [records],
  )
  return useMemo(() => {
    const fresh = entries.filter(({ view }) => !view.seen)
    const seen = entries.filter(({ view }) => view.seen)
    const shown = seen.filter(({ view }) => cat === 'all' || view.cats.includes(cat))

    function liveArt({ source }: SavedLine): ArtSpec {
      const uri = sources.find(({ title }) => title === source.show)?.imageUrl
      return uri ? artOf({ uri }, ART_SIZE) : MISSING
    }
    function demoArt({ source }: SavedLine): ArtSpec | { kind: 'video' } {
      const item = sel.item(source.episodeKey)
      const art = item && sel.source(item.sourceKey)?.art
      return art ? artOf(art, ART_SIZE) : { kind: 'video' }
    }
    return {
      fresh: fresh.map(({ view }) => view),
      seenTotal: seen.length,
      cats: catChips(seen.map(({ view }) => view)),
      groups: groupsOf(shown, {
        artOf: isScene ? demoArt : liveArt,
        dayOf: line =>
          isScene ? (line.savedAtLabel ?? '') : relTime(Date.parse(line.savedAt), now),
      }),
      all: entries.map(({ view }) => view),
    }
  }, [isScene, entries, sources, now, cat])
}

export function unsaveLine({ key, demo }: SavedLineView): void {
  if (!demo) removeLine(db, key)
  else
    patchDemo(world => {
      world.savedLines = world.savedLines.filter(line => line.key !== key)
    })
}
