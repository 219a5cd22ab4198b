import { useEffect, useMemo, useState } from 'react'
import { analyzeCues } from '@/analysis/item-study'
import type { RuleHit } from '@/analysis/rules/engine/match'
import { removeWord } from '@/core/db/accessors/saved'
import { useKnown, useSavedWords } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { SavedWord } from '@/core/db/saved-records'
import { clockLabel } from '@/core/labels'
import { logReason } from '@/core/net/net-error'
import { useSettings } from '@/core/settings/settings'
import { sel, useDemo } from '@/core/state/demo'
import { useScene } from '@/core/state/frozen'
import { speech } from '@/design/tokens'
import { cueList } from '@/playback/subtitles/cue'
import type { SavedPoint } from '@/scenes/data/saved-words'
import { jpRun, type SavedWordView, wordView } from './word-view'

export const WORD_SORT_LABEL = { time: '按收藏时间', kana: '按假名' }

type Type = 'all' | SavedWordView['kind']

export type WordBook = {
  /** Of the designed screens: how far the words are in step. */
  synced?: string
  counts: Record<Type, number>
  /** How many were saved here, and how many by the browser extension. */
  phone: number
  plugin: number
  rows: readonly SavedWordView[]
}

const ofType = (rows: readonly SavedWordView[], type: Type) =>
  rows.filter(({ kind }) => type === 'all' || kind === type)

export function useWordBook(type: Type): WordBook {
  const live = useLiveWords(type)
  const demo = useDemoWords(type)
  return useScene() ? demo : live
}

function useLiveWords(type: Type): WordBook {
  const words = useSavedWords()
  const known = useKnown('point')
  const sort = useSettings(({ s }) => s.wordSort)
  const points = usePoints(words)
  return useMemo(() => {
    const sorted = sort === 'kana' ? words.toSorted(byKana) : words
    const rows = sorted.map(word => {
      const hit = points.get(word.id) ?? null
      return wordView(word, hit, hit !== null && known.includes(hit.groupKey))
    })
    const point = ofType(rows, 'point').length
    const plugin = rows.filter(({ tags }) => tags.includes('插件')).length
    return {
      counts: { all: rows.length, point, word: rows.length - point },
      phone: rows.length - plugin,
      plugin,
      rows: ofType(rows, type),
    }
  }, [words, known, sort, points, type])
}

const kana = new Intl.Collator('ja')
const byKana = (a: SavedWord, b: SavedWord) =>
  kana.compare(a.reading || a.lemma, b.reading || b.lemma)

const NO_POINTS: ReadonlyMap<string, RuleHit> = new Map()

/** The speech points among the words, as the lines tell in which they were met. */
function usePoints(words: readonly SavedWord[]): ReadonlyMap<string, RuleHit> {
  const isScene = useScene()
  const [points, setPoints] = useState(NO_POINTS)
  useEffect(() => {
    const met = words.filter(({ sentence }) => sentence)
    if (isScene || met.length === 0) return
    let isCurrent = true
    const lines = met.map(({ sentence = '' }) => ({ begin: 0, end: 0, text: sentence, ruby: [] }))
    analyzeCues('saved-words', cueList(lines)).then(
      cues => {
        if (!isCurrent) return
        const found = met.flatMap(({ id, lemma }, i) => {
          const isSame = ({ text }: RuleHit) => text.includes(lemma) || lemma.includes(text)
          const hit = cues[i]?.analysis.hits.find(isSame)
          return hit ? [[id, hit] as const] : []
        })
        setPoints(new Map(found))
      },
      error => console.warn('[Tavolin] 收藏的单词原句分析失败：', logReason(error)),
    )
    return () => {
      isCurrent = false
    }
  }, [isScene, words])
  return points
}

function useDemoWords(type: Type): WordBook {
  const { savedWords, savedPoints, wordBook } = useDemo()
  return useMemo(() => {
    const words = savedWords.map(word => {
      const view = wordView(word, null, false)
      const item = sel.item(word.episodeId)
      const isLocal = item && sel.source(item.sourceKey)?.kind === 'local-folder'
      return {
        savedAt: word.savedAt,
        view: {
          ...view,
          ...(isLocal && { source: localVideo(word.episodeTitle) }),
          demo: true,
        },
      }
    })
    const points = savedPoints.map(point => ({ savedAt: point.savedAt, view: pointView(point) }))
    const rows = [...words, ...points]
      .sort((a, b) => (a.savedAt < b.savedAt ? 1 : -1))
      .map(({ view }) => view)
    const { total, words: word, points: point, phone, plugin, syncedLabel } = wordBook
    return {
      synced: syncedLabel,
      counts: { all: total, word, point },
      phone,
      plugin,
      rows: ofType(rows, type),
    }
  }, [savedWords, savedPoints, wordBook, type])
}

const localVideo = (title: string) => [{ kind: 'text', text: '本地视频 · ' } as const, jpRun(title)]

function pointView(point: SavedPoint): SavedWordView {
  const { key, cat, text, to, mean, source, positionMs } = point
  const { kind, show, episode, episodeKey } = source
  const cue = sel.study(episodeKey)?.cues.find(({ begin }) => begin === positionMs)
  const hit = cue?.analysis.hits.find(one => one.text === text)
  const isKnown = sel.known().some(known => known.key === hit?.groupKey)
  const isLocal = kind === 'local-video'
  const title = `${show} ${isLocal ? episode : (/^#\d+/.exec(episode)?.[0] ?? episode)}`
  return {
    key,
    kind: 'point',
    head: text,
    cat,
    catLabel: speech[cat].label,
    ...(to && { sub: `→ ${to}` }),
    gloss: mean ?? '',
    source: isLocal ? localVideo(title) : [jpRun(title)],
    time: clockLabel(positionMs / 1000),
    tags: isKnown ? ['熟了'] : [],
    open: {
      code: isLocal ? 'H33' : 'H22',
      params: { id: episodeKey, ...(cue && { at: String(cue.index) }) },
    },
    demo: true,
  }
}

export const unsaveWord = ({ key }: SavedWordView): void => removeWord(db, key)

export function toggleWordSort(): void {
  const { s, set } = useSettings.getState()
  set({ wordSort: s.wordSort === 'time' ? 'kana' : 'time' })
}
