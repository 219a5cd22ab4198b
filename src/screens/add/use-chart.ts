import { useCallback, useEffect, useState } from 'react'
import { useCharts } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { appleRegionOf } from '@/core/lang/current'
import type { StudyLang } from '@/core/lang/packs'
import { logReason } from '@/core/net/net-error'
import { refreshChartsIfStale } from '@/feeds/directory/client'
import { useRetryOnReturn } from '@/platform/network/use-retry'
import { chartGenres, chartTiles } from './chart'

/** The podcast chart. Starts with the language that the user studies. */
export function useChart(studied: StudyLang) {
  const [picked, setPicked] = useState<StudyLang | null>(null)
  const [genre, setGenre] = useState<string | null>(null)
  const lang = picked ?? studied
  const region = appleRegionOf(lang)
  const rows = useCharts(region)
  // Countries whose chart couldn't be loaded.
  const [failed, setFailed] = useState<readonly string[]>([])
  const refresh = useCallback(async (country: string) => {
    setFailed(countries => countries.filter(one => one !== country))
    const shows = await refreshChartsIfStale(db, country).catch(error => {
      console.warn('[Tavolin] 排行榜没刷新：', logReason(error))
      return []
    })
    if (shows.length === 0) setFailed(countries => [...countries, country])
  }, [])
  useEffect(() => {
    if (region !== null) void refresh(region)
  }, [region, refresh])
  /** Set only if there is nothing to show. */
  const onRetry =
    region !== null && failed.includes(region) && rows.length === 0
      ? () => void refresh(region)
      : undefined
  useRetryOnReturn(onRetry !== undefined, () => onRetry?.())
  return {
    lang,
    /** The region that the user picked, if any. The directory search uses it too. */
    pickedRegion: picked && region,
    hasChart: region !== null,
    tiles: chartTiles(rows, genre),
    genres: chartGenres(rows),
    onRetry,
    genre,
    setGenre,
    setLang(next: StudyLang): void {
      setPicked(next === studied ? null : next)
      // Each country has its own names for genres.
      if (next !== lang) setGenre(null)
    },
  }
}
