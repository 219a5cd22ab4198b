import type { ArtSource } from '@/design/art/art-spec'

// What came of moving subscriptions over from another app.

/** In the order in which they are shown. */
export const IMPORT_OUTCOMES = ['subscribed', 'already', 'unavailable', 'broken', 'notJa'] as const

/** "notJa" stands for all shows that are not in the language studied. */
export type ImportOutcome = (typeof IMPORT_OUTCOMES)[number]

export type ImportedShow = {
  title: string
  reason?: string
  art?: ArtSource
  /** The address of its feed, where another try can help. */
  url?: string
}

export type Imported = ImportedShow & { outcome: ImportOutcome }

export type ImportReport = {
  fromLabel: string
  total: number
  /** The language studied at the time; Japanese if missing. */
  studyLang?: string
  /** Those with any shows. */
  groups: {
    outcome: ImportOutcome
    count: number
    /** Of the shows that were subscribed, maybe only the first. */
    shows: ImportedShow[]
  }[]
}

export const OPML_FROM = '从小宇宙、Pocket Casts 等导入'

/** How a list of so many shows stands when this has become of some of them. */
export const reportOf = (
  imported: readonly Imported[],
  total: number,
  studyLang: string,
): ImportReport => ({
  fromLabel: OPML_FROM,
  total,
  studyLang,
  groups: IMPORT_OUTCOMES.flatMap(outcome => {
    const shows = imported.flatMap(({ outcome: own, ...show }) => (own === outcome ? [show] : []))
    return shows.length > 0 ? [{ outcome, count: shows.length, shows }] : []
  }),
})

export const showsOf = (report: ImportReport | null, outcome: ImportOutcome): ImportedShow[] =>
  report?.groups.find(group => group.outcome === outcome)?.shows ?? []

/** The report once a show that had failed is subscribed after all. */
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
