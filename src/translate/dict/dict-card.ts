import { useEffect, useMemo, useState } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { removeWord, savedWordsList, saveWord } from '@/core/db/accessors/saved'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import type { SavedWord } from '@/core/db/saved-records'
import { needLogin } from '@/core/gate/gate'
import { stat } from '@/core/telemetry-facade'
import { refOf } from '@/playback/audio/standard-time'
import { playSavedCue } from '@/playback/core/saved-line'
import { useMtLines } from '../mt-stores'
import type { DictCard } from './card'
import type { LookupCardProps } from './LookupCard'
import { bareCard, lookupBlock, lookupInCue, mtGloss, writtenLine } from './lookup'
import { savedWordId } from './saved-word'

export type DictCardState = {
  data: DictCard
  /** The card then shows the tapped text alone. */
  loading: boolean
  /** What the card comes to show. */
  find(): Promise<DictCard>
}

type Tapped = {
  cue: StudyCue | null
  text: string | null
  /** Absent where only the text is known. */
  block?: number
  /** Tells the lines of one item from those of another. */
  itemKey: ItemKey
}

/** The line in Chinese as far as it is known by now. */
const chineseNow = ({ zh, index }: StudyCue, itemKey: ItemKey): string | undefined =>
  zh ?? useMtLines.getState().byItem[itemKey]?.zh[index]

async function explain(
  cue: StudyCue,
  find: () => Promise<DictCard>,
  show: (card: DictCard) => boolean,
) {
  const card = await find()
  if (!show(card) || !card.missing) return
  const { fallback, note } = await mtGloss(cue, card.missing)
  if (fallback) show({ ...card, fallback, save: { ...card.save, gloss: fallback.text } })
  // Only Japanese has a dictionary, whose card says enough by itself.
  else if (note && !card.note && card.senses.length === 0) show({ ...card, note })
}

/** The card of the tapped word; null while none is tapped. */
export function useDictCard({ cue, text, block, itemKey }: Tapped): DictCardState | null {
  const [found, setFound] = useState<{ key: string; data: DictCard } | null>(null)
  const key = JSON.stringify([itemKey, cue?.index, block, text])
  const find = useMemo(
    () =>
      cue && text !== null
        ? () => {
            const chinese = chineseNow(cue, itemKey)
            return block === undefined
              ? lookupInCue(cue, text, chinese)
              : lookupBlock(cue, { text, block, chinese })
          }
        : null,
    [cue, text, block, itemKey],
  )

  useEffect(() => {
    if (!cue || !find) return
    let isCurrent = true
    const show = (data: DictCard) => {
      if (isCurrent) setFound({ key, data })
      return isCurrent
    }
    explain(cue, find, show).catch(error => console.warn('[Tavolin] 查词卡没拼出来：', error))
    return () => {
      isCurrent = false
    }
  }, [cue, find, key])

  if (!find || text === null) return null
  return found?.key === key
    ? { data: found.data, loading: false, find }
    : { data: bareCard(text), loading: true, find }
}

type CardFields = Omit<LookupCardProps, 'saved' | 'speaking' | 'onSpeak' | 'onClose' | 'onSave'>

/** What the card shows of the word. The translator's answer takes the place of the note. */
export function cardFields({
  fallback,
  note,
  missing: _,
  save: __,
  ...data
}: DictCard): CardFields {
  if (!fallback) return { ...data, note }
  return { ...data, fallback: { label: `机翻 · ${fallback.source}`, text: fallback.text } }
}

type Place = {
  cue: StudyCue | null
  /** The number that a line of an article is stored with, in place of its index and its time. */
  lineNo?: number
  episodeId: ItemKey
  episodeTitle: string
}

/** Whoever is quicker than the dictionary has tapped all the same. Null when there is no word. */
export async function wordToSave({
  data,
  loading,
  find,
}: DictCardState): Promise<DictCard['save'] | null> {
  const card = loading ? await find().catch(() => null) : data
  return card && card.save.lemma !== '' ? card.save : null
}

/** Saves the card's word, or removes it when it is among the saved ones, where it has that id. */
export async function toggleLiveWord(
  state: DictCardState,
  savedId: string | null,
  place: Place,
): Promise<void> {
  const word = await wordToSave(state)
  if (word) toggleSavedWord(word, savedId, place)
}

export const toggleSavedWord = (
  save: DictCard['save'],
  savedId: string | null,
  { cue, lineNo, episodeId, episodeTitle }: Place,
): void =>
  toggleWordMet(save, savedId, {
    ...(cue && {
      sentence: writtenLine(cue),
      ...(lineNo === undefined ? { cueIndex: cue.index, ms: refOf(cue) } : { cueIndex: lineNo }),
    }),
    platform: 'local',
    episodeId,
    episodeTitle,
  })

/** Where a word was met, as its record tells. */
type Met = Omit<SavedWord, 'id' | 'from' | 'savedAt' | keyof DictCard['save']>

export function toggleWordMet(save: DictCard['save'], savedId: string | null, met: Met): void {
  if (savedId !== null) removeWord(db, savedId)
  if (savedId !== null || needLogin()) return
  const id = savedWordId(save.lemma, save.reading)
  // Before its card had come, nobody could see that the word was saved already.
  if (savedWordsList(db).some(word => word.id === id)) return
  saveWord(db, { id, ...save, ...met, from: 'app', savedAt: new Date().toISOString() })
  stat('saved_word')
  playSavedCue()
}
