import type { ArtSource } from '@/design/art/art-spec'

// The result of importing subscriptions from another app.

/** In display order. */
export const IMPORT_OUTCOMES = ['subscribed', 'already', 'unavailable', 'broken', 'notJa'] as const

/** "notJa": the show isn't in the study language, whichever that is. */
export type ImportOutcome = (typeof IMPORT_OUTCOMES)[number]

export type ReportedShow = {
  title: string
  reason?: string
  art?: ArtSource
  /** URL of the feed, if retrying can help. */
  url?: string
}

export type ImportResult = ReportedShow & { outcome: ImportOutcome }

export type ImportReport = {
  fromLabel: string
  total: number
  /** The study language during the import; Japanese if missing. */
  studyLang?: string
  /** Only outcomes that have shows. */
  groups: {
    outcome: ImportOutcome
    count: number
    /** Can be fewer than `count`. */
    shows: ReportedShow[]
  }[]
}

export const OPML_FROM = '从小宇宙、Pocket Casts 等导入'

/** Builds the report for a list of `total` shows, of which these have been processed. */
export const reportOf = (
  results: readonly ImportResult[],
  total: number,
  studyLang: string,
): ImportReport => ({
  fromLabel: OPML_FROM,
  total,
  studyLang,
  groups: IMPORT_OUTCOMES.flatMap(outcome => {
    const shows = results.flatMap(({ outcome: own, ...show }) => (own === outcome ? [show] : []))
    return shows.length > 0 ? [{ outcome, count: shows.length, shows }] : []
  }),
})

export const showsOf = (report: ImportReport | null, outcome: ImportOutcome): ReportedShow[] =>
  report?.groups.find(group => group.outcome === outcome)?.shows ?? []

/** Updates the report after the user has subscribed to a show that the import left out. */
export function moveToSubscribed(
  report: ImportReport,
  outcome: ImportOutcome,
  index: number,
): ImportReport {
  const show = showsOf(report, outcome)[index]
  if (!show || outcome === 'subscribed') return report
  const { title, art } = show
  const subscribed = report.groups.find(group => group.outcome === 'subscribed')
  const others = report.groups
    .filter(group => group !== subscribed)
    .map(group =>
      group.outcome === outcome
        ? { ...group, count: group.count - 1, shows: group.shows.filter(one => one !== show) }
        : group,
    )
  const joined = {
    outcome: 'subscribed' as const,
    count: (subscribed?.count ?? 0) + 1,
    shows: [...(subscribed?.shows ?? []), { title, ...(art && { art }) }],
  }
  return { ...report, groups: [joined, ...others.filter(({ count }) => count > 0)] }
}
