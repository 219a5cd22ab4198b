import { useCallback, useEffect, useState } from 'react'
import { useCharts } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { appleRegionOf } from '@/core/lang/current'
import type { StudyLang } from '@/core/lang/packs'
import { logReason } from '@/core/net/net-error'
import { refreshChartsIfStale } from '@/feeds/directory/client'
import { useRetryOnReturn } from '@/platform/network/use-retry'
import { chartGenres, chartTiles } from './chart'

/** The podcast chart: for the language studied, until the user picks another one. */
export function useChart(studied: StudyLang) {
  const [picked, setPicked] = useState<StudyLang | null>(null)
  const [genre, setGenre] = useState<string | null>(null)
  const lang = picked ?? studied
  const region = appleRegionOf(lang)
  const rows = useCharts(region)
  // The countries whose charts can't be had.
  const [lost, setLost] = useState<readonly string[]>([])
  const refresh = useCallback(async (country: string) => {
    setLost(countries => countries.filter(one => one !== country))
    const shows = await refreshChartsIfStale(db, country).catch(error => {
      console.warn('[Tavolin] 排行榜没刷新：', logReason(error))
      return []
    })
    if (shows.length === 0) setLost(countries => [...countries, country])
  }, [])
  useEffect(() => {
    if (region !== null) void refresh(region)
  }, [region, refresh])
  /** Missing unless there is nothing to show. */
  const onRetry =
    region !== null && lost.includes(region) && rows.length === 0
      ? () => void refresh(region)
      : undefined
  useRetryOnReturn(onRetry !== undefined, () => onRetry?.())
  return {
    lang,
    /** The one that was picked, if any: the directory's search goes by it too. */
    pickedRegion: picked && region,
    hasChart: region !== null,
    tiles: chartTiles(rows, genre),
    genres: chartGenres(rows),
    onRetry,
    genre,
    setGenre,
    setLang(next: StudyLang): void {
      setPicked(next === studied ? null : next)
      // Each country names its genres in its own way.
      if (next !== lang) setGenre(null)
    },
  }
}
