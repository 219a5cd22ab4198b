import type { PlayerView } from '../../types'
import type { CardAction, StatusCardView } from './cards'
import type { PlaybackPosition, SavedMoment } from './place'

/** How far the transcript of an item is that has none. */
export type Transcription = {
  card: StatusCardView
  /** What stopping it means. */
  question: string
  isRunning: boolean
}

/** What the app does for a transcript, from the buttons of the card. */
export type TranscriptAction = Exclude<CardAction['kind'], 'stop' | 'pickSubs'>

/** What the player shows of an item without lines, and what can be done with it. */
export type Lineless = {
  useTranscription(view: PlayerView): Transcription
  transcribe: Record<TranscriptAction, (view: PlayerView) => void>
  /** Draws its component anew with each second. */
  usePlace(view: PlayerView): PlaybackPosition
  setPlaying(view: PlayerView, isPlaying: boolean): void
  seek(view: PlayerView, ms: number): void
  /** The places that the user has saved. */
  useMarks(view: PlayerView): readonly SavedMoment[]
  /** Takes back what was saved there, or else saves the place. */
  toggleMark(view: PlayerView, positionMs: number, mark: SavedMoment | undefined): void
}
