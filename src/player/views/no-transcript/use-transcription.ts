import { canTranscribeLocal, isLocalItem } from '@/books/local/media-file'
import { useItem } from '@/core/db/live-queries'
import { useDemo } from '@/core/state/demo'
import type { PlayerView } from '../../types'
import {
  demoCard,
  demoStage,
  NONE,
  ownFileCard,
  type StatusCardView,
  stopQuestion,
  UNREADABLE,
} from './cards'

export type Transcription = {
  card: StatusCardView
  /** What stopping it means. */
  question: string
  /** The transcript is being made at the moment. */
  isRunning: boolean
  percent: number
}

/** How far the transcript of an item is that has none. */
export function useTranscription(view: PlayerView, isStopped: boolean): Transcription {
  const prep = useDemo(world => world.prep.find(({ itemKey }) => itemKey === view.item.key))
  const item = useItem(view.demo ? null : view.item.key)
  if (!view.demo) {
    const none = isLocalItem(view.item.key) ? ownFileCard(canTranscribeLocal(item)) : NONE
    const card = view.transcriptLost ? UNREADABLE : none
    return { card, question: '', isRunning: false, percent: 0 }
  }
  const stage = demoStage(prep, isStopped)
  return {
    card: demoCard(stage, prep),
    question: stopQuestion(stage, prep),
    isRunning: stage === 'running',
    percent: prep?.progress ?? 0,
  }
}
