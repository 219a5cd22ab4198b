import { useState } from 'react'
import { sourceLang } from '@/analysis/source-lang'
import { useItem, useLive, usePrep } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { canTranscribeLocal, isLocalItem } from '@/core/files/media-file'
import { useStudyLang } from '@/core/lang/current'
import { studyLangOfTrack } from '@/core/lang/packs'
import { useTicker } from '@/core/state/frozen'
import { TRIAL } from '@/core/trial'
import { useTranscribeJobs } from '@/transcribe/job-registry'
import { modelForFeed, useLocalModels } from '@/transcribe/local-models'
import type { PlayerView } from '../../types'
import { textFor } from './cards'
import { liveCard, OWN_FILE, withSubsPicker } from './live-cards'
import type { Transcription } from './types'

const STOP_QUESTION = '这集就没有文稿和讲解。之后在单集页能接着转。'

/** Returns the state of the transcription of an item without lines. */
export function useTranscription({
  item: { key, sourceKey },
  transcriptLost,
  durationMs,
}: PlayerView): Transcription {
  const row = useItem(key)
  const lang = useLive(['sources', 'local_kv'], [key], () => sourceLang(db, sourceKey))
  const studied = useStudyLang()
  const { jobs } = useTranscribeJobs()
  const job = jobs[key]
  // Reads the row again when the job ends, because the live query can report its last change late.
  const prep = usePrep(key, job === undefined)
  const aheadKey = Object.keys(jobs).find(other => other !== key && jobs[other]?.running)
  const ahead = useItem(aheadKey)
  const { models } = useLocalModels()
  const [now, setNow] = useState(Date.now)
  useTicker(() => prep?.state === 'done' && setNow(Date.now()), 1000)

  const spoken = studyLangOfTrack(lang) ?? studied
  const shared = { question: textFor(STOP_QUESTION, spoken), isRunning: job !== undefined }
  const isLocalFile = isLocalItem(key)
  if (isLocalFile && !canTranscribeLocal(row)) return { card: OWN_FILE, ...shared }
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
  const shown = { ...card, body: textFor(card.body, spoken) }
  return { card: isLocalFile && !job ? withSubsPicker(shown) : shown, ...shared }
}
