import { useState } from 'react'
import { sourceLang } from '@/analysis/source-lang'
import { useItem, useLive, usePrep } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { canTranscribeLocal, isLocalItem } from '@/core/files/media-file'
import { useStudyLang } from '@/core/lang/current'
import { studyLangOfTrack } from '@/core/lang/packs'
import { useTicker } from '@/core/state/frozen'
import { TRIAL } from '@/core/trial'
import { useDemo } from '@/scenes/demo'
import { useTranscribeJobs } from '@/transcribe/job-registry'
import { modelForFeed, useLocalModels } from '@/transcribe/local-models'
import type { PlayerView } from '../../types'
import { demoCard, demoStage, type StatusCardView, stopQuestion, textFor } from './cards'
import { liveCard, OWN_FILE, withPick } from './live-cards'

export type Transcription = {
  card: StatusCardView
  /** What stopping it means. */
  question: string
  /** How far the demo world is with it; null where it stands still. */
  demoPercent: number | null
}

/** How far the transcript of an item is that has none. */
export function useTranscription(view: PlayerView, isStopped: boolean): Transcription {
  const prep = useDemo(world => world.prep.find(({ itemKey }) => itemKey === view.item.key))
  const live = useLiveCard(view)
  if (live) return { ...live, demoPercent: null }
  const stage = demoStage(prep, isStopped)
  return {
    card: demoCard(stage, prep),
    question: stopQuestion(stage, prep),
    demoPercent: stage === 'running' ? (prep?.progress ?? 0) : null,
  }
}

/** Null for an item of the demo world. */
function useLiveCard({
  item,
  demo,
  transcriptLost,
  durationMs,
}: PlayerView): Omit<Transcription, 'demoPercent'> | null {
  const key = demo ? null : item.key
  const row = useItem(key)
  const lang = useLive(['sources', 'local_kv'], [key], () => key && sourceLang(db, item.sourceKey))
  const studied = useStudyLang()
  const { jobs } = useTranscribeJobs()
  const job = jobs[key ?? '']
  // The end of a job is shown before the table tells of its last change.
  const prep = usePrep(key, job === undefined)
  const aheadKey = Object.keys(jobs).find(other => other !== key && jobs[other]?.running)
  const ahead = useItem(aheadKey)
  const { models } = useLocalModels()
  const [now, setNow] = useState(Date.now)
  useTicker(() => prep?.state === 'done' && setNow(Date.now()), 1000)
  if (!key) return null

  const spoken = studyLangOfTrack(lang) ?? studied
  const question = textFor(stopQuestion('waiting'), spoken)
  const isOwn = isLocalItem(key)
  if (isOwn && !canTranscribeLocal(row)) return { card: OWN_FILE, question }
  const model = modelForFeed(lang)
  const card = liveCard({
    prep,
    job,
    isLost: transcriptLost === true,
    ahead: aheadKey ? (ahead?.title ?? '') : null,
    model: model && { ...models[model], name: model },
    durationSec: durationMs && durationMs / 1000,
    isLocal: !TRIAL.fastTranscribe,
    now,
  })
  const told = { ...card, body: textFor(card.body, spoken) }
  return { card: isOwn && !job ? withPick(told) : told, question }
}
