import { useEffect, useState } from 'react'
import { useCharts } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { appleRegionOf } from '@/core/lang/current'
import type { StudyLang } from '@/core/lang/packs'
import { logReason } from '@/core/net/net-error'
import { refreshChartsIfStale } from '@/feeds/directory/client'
import { chartGenres, chartTiles } from './chart'

/** The podcast chart: for the language studied, until the user picks another one. */
export function useChart(studied: StudyLang) {
  const [picked, setPicked] = useState<StudyLang | null>(null)
  const [genre, setGenre] = useState<string | null>(null)
  const lang = picked ?? studied
  const region = appleRegionOf(lang)
  const rows = useCharts(region)
  useEffect(() => {
    if (region === null) return
    refreshChartsIfStale(db, region).catch(error =>
      console.warn('[Tavolin] 排行榜没刷新：', logReason(error)),
    )
  }, [region])
  return {
    lang,
    /** The one that was picked, if any: the directory's search goes by it too. */
    pickedRegion: picked && region,
    hasChart: region !== null,
    tiles: chartTiles(rows, genre),
    genres: chartGenres(rows),
    genre,
    setGenre,
    setLang(next: StudyLang): void {
      setPicked(next === studied ? null : next)
      // Each country names its genres in its own way.
      if (next !== lang) setGenre(null)
    },
  }
}
