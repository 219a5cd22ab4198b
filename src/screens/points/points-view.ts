import type { StudyCue } from '@/analysis/item-study'
import { isKnownHit } from '@/analysis/known-hits'
import { SPEECH_CATS, type SpeechCat } from '@/analysis/rules/speech-cats'
import type { ItemKey } from '@/core/db/keys'
import type { TextRun } from '@/design/text/ta-layout'
import { speech } from '@/design/tokens'
import { orderedHits } from '@/ui/transcript/hits'
import { cuesOf, groupHits, groupWords, type HitGroup, meaningHead } from './hit-groups'
import { lineNoOf, type PointsKind } from './item-pages'

/** Only what was played or read so far, or the whole item. */
type Scope = 'played' | 'all'

/** The user's choices on the page. */
export type PointsChoice = {
  /** Null until the user chooses. */
  scope: Scope | null
  cat: SpeechCat | 'all'
  /** Categories that show all their points. */
  expanded: readonly SpeechCat[]
}

/** A line that the user can open. */
export type PointLine = {
  /** The number shown. */
  no: string
  index: number
}

export type PointRow = {
  /** Key under which the point is marked as known. */
  key: string
  cat: SpeechCat
  surface: string
  standard: string
  count: number
  /** Its meaning in one line. Can be empty. */
  gloss: string
  lines: readonly PointLine[]
  known: boolean
}

export type PointsGroup = {
  cat: SpeechCat
  header: string
  rows: readonly PointRow[]
  /** Number of points that aren't shown yet. */
  more: number
}

type PointsFilter = { cat: SpeechCat; label: string; count: number }

/** Everything that the page of speech points shows, from the user's library or the demo world. */
export type PointsView = {
  itemKey: ItemKey
  kind: PointsKind
  /** Whether this is demo data. */
  demo: boolean
  /** Why there are no points yet. They come with the readings of the lines. */
  awaited?: 'coming' | 'missing'
  title: string
  meta: TextRun[]
  scope: Scope
  scopeLabels: Readonly<Record<Scope, string>>
  /** Label of the button for the quick review. Missing if there is nothing to review. */
  quickLabel?: string
  /** Number of occurrences, in all categories. */
  total: number
  anyKnown: boolean
  filters: readonly PointsFilter[]
  cat: PointsChoice['cat']
  groups: readonly PointsGroup[]
}

export const isPointsCat = (value: unknown): value is PointsChoice['cat'] =>
  value === 'all' || SPEECH_CATS.some(cat => cat === value)

type Origin = { show?: string; episodeNo?: number | null }

const PAGE_NAMES: Readonly<Record<PointsKind, string>> = {
  episode: '这集的口语点',
  article: '这篇的口语点',
  video: '这个视频的口语点',
}

export function metaOf(kind: PointsKind, { show, episodeNo }: Origin): TextRun[] {
  const hasNo = kind === 'episode' && episodeNo != null
  return [
    ...(hasNo ? [{ kind: 'text', text: `#${episodeNo} · ` } as const] : []),
    ...(show
      ? [
          { kind: 'text', text: show, style: { family: 'jp' } } as const,
          { kind: 'text', text: ' · ' } as const,
        ]
      : []),
    { kind: 'text', text: PAGE_NAMES[kind] },
  ]
}

/** Returns the labels of the scopes. `reached` is the number of the last line played or read. */
export function scopeLabelsOf(kind: PointsKind, reached?: string): PointsView['scopeLabels'] {
  const isArticle = kind === 'article'
  const played = isArticle ? '已读' : '已播放'
  return {
    played: reached === undefined ? played : `${played}（到 ${reached}）`,
    all: isArticle ? '全篇' : '全集',
  }
}

/** Estimates how long reviewing this many points takes. */
export const minutesLabel = (count: number): string =>
  `约 ${Math.max(1, Math.round(count / POINTS_A_MINUTE))} 分钟`

const POINTS_A_MINUTE = 6

export const quickLabelOf = (count: number): string | undefined =>
  count > 0 ? `速刷 ${count} 个 · ${minutesLabel(count)}` : undefined

export const headerOf = (title: string, kinds: number, count: number): string =>
  `${title} · ${kinds} 种 · ${count} 处`

type Categories = Pick<PointsView, 'filters' | 'cat' | 'groups'>

/** Filters by the chosen category, or shows all if it has no points any more. */
export function filterByCat(
  chosen: PointsChoice['cat'],
  { filters, groups }: Omit<Categories, 'cat'>,
): Categories {
  const cat = filters.some(filter => filter.cat === chosen) ? chosen : 'all'
  return { filters, cat, groups: groups.filter(group => cat === 'all' || group.cat === cat) }
}

/** How far the user is in the item. */
type Reached = { cue: number | null; positionMs: number }

/** Returns the index of the last line that was played or read, or -1. */
export function upToOf(cues: readonly StudyCue[], reached: Reached | null): number {
  if (!reached) return -1
  return reached.cue ?? cues.findLast(({ begin }) => begin <= reached.positionMs)?.index ?? -1
}

export type LiveItem = Origin & {
  itemKey: ItemKey
  kind: PointsKind
  title: string
  cues: readonly StudyCue[]
  reached: Reached | null
  /** `reached` at the time the page was opened. */
  reachedAtStart: Reached | null
  known: ReadonlySet<string>
}

/**
 * Returns the part that was played, unless it has no points. Without lines, that isn't known yet.
 */
function firstScope({ cues, reachedAtStart }: LiveItem): Scope {
  if (cues.length === 0) return reachedAtStart ? 'played' : 'all'
  const upTo = upToOf(cues, reachedAtStart)
  return cues.some(cue => cue.index <= upTo && orderedHits(cue).length > 0) ? 'played' : 'all'
}

/** Number of a category's rows that are shown until the user asks for more. */
const FIRST_ROWS = 5
/** Maximum number of lines listed in a row. */
const MAX_LINES = 20

export function livePointsView(item: LiveItem, choice: PointsChoice): PointsView {
  const { itemKey, kind, title, cues, known } = item
  const upTo = upToOf(cues, item.reached)
  const scope = kind === 'video' ? 'played' : (choice.scope ?? firstScope(item))
  const found = groupHits(scope === 'all' ? cues : cues.filter(({ index }) => index <= upTo))
  const byCat = [...new Set(found.map(({ sample }) => sample.cat))]
    .map(cat => {
      const groups = found.filter(({ sample }) => sample.cat === cat)
      return { cat, groups, count: countOccurrences(groups) }
    })
    .sort((a, b) => b.count - a.count)
  const unknown = found.filter(group => !isKnownHit(known, group.sample))

  return {
    itemKey,
    kind,
    demo: false,
    title,
    meta: metaOf(kind, item),
    scope,
    scopeLabels: scopeLabelsOf(kind, upTo < 0 ? undefined : lineNoOf(kind, upTo + 1)),
    quickLabel: quickLabelOf(unknown.length),
    total: countOccurrences(found),
    anyKnown: unknown.length < found.length,
    ...filterByCat(choice.cat, {
      filters: byCat.map(({ cat, count }) => ({ cat, label: speech[cat].label, count })),
      groups: byCat.map(({ cat, groups, count }) => {
        const shown = choice.expanded.includes(cat) ? groups : groups.slice(0, FIRST_ROWS)
        return {
          cat,
          header: headerOf(groups[0]!.sample.catLabel, groups.length, count),
          rows: shown.map(rowOf),
          more: groups.length - shown.length,
        }
      }),
    }),
  }

  function rowOf(group: HitGroup): PointRow {
    return {
      key: group.key,
      cat: group.sample.cat,
      surface: groupWords(group),
      standard: group.sample.to,
      count: group.occurrences.length,
      gloss: glossOf(group.sample),
      lines: cuesOf(group)
        .slice(0, MAX_LINES)
        .map(index => ({ index, no: lineNoOf(kind, index + 1) })),
      known: isKnownHit(known, group.sample),
    }
  }
}

const countOccurrences = (groups: readonly HitGroup[]): number =>
  groups.reduce((sum, { occurrences }) => sum + occurrences.length, 0)

function glossOf({ noted, subtext, mean }: HitGroup['sample']): string {
  if (!noted) return ''
  return subtext ? subtext.gist.split('\n')[0]! : meaningHead(mean)
}
