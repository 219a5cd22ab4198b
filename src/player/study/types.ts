import type { FlowSubs } from '@/core/settings/flow-model'
import type { ShadowPhase, TakeRow } from '@/study/shadow/rules'
import type { DictationBlind } from '@/study/typing/blind'
import type { TypingGroup } from '@/study/typing/target'
import type { TypedLineView } from '@/study/typing/typed-line-view'
import type { ShadowPlaying, StudyState } from './state'

// What the views of the study modes show, and what their controls do.

export type FlowStepView = {
  label: string
  now: boolean
  /** The label, with its progress apart: "3/5" stands in a face of even width. */
  parts: readonly { text: string; mono?: true }[]
}

/** The study flow as a strip of steps. */
export type FlowView = {
  on: boolean
  steps: readonly FlowStepView[]
  current: number
  /** "2/4" */
  badge: string
  a11y: string
  /** The steps without their progress. */
  summary: readonly string[]
  name: string
  /** Which lines the running step shows; null where it has no say. */
  subs: FlowSubs | null
}

export type FlowChoice = { id: string; name: string; summary: string; active: boolean }

export type DictationAnswer = {
  kind: 'answer'
  groups: readonly TypingGroup[]
  passed: boolean
  /** Shows the line as it is written. */
  kanji: boolean
}

export type ShadowModeView = {
  phase: ShadowPhase
  /** How long the line takes at the speed at which it is studied. */
  originalMs: number
  /** Gives the line its wave. */
  waveText: string
  rows: readonly TakeRow[]
  playing: ShadowPlaying | null
  /** The length that fills the whole width. */
  scaleMs: number
  subs: FlowSubs
  a11y: string
  mic(): void
  cancel(): void
  playTake(key: string): void
  original(): void
}

export type StudyModes = {
  flow: FlowView
  /** Starts the user's flow. */
  start(): void
  restart(): void
  skip(): void
  flows: readonly FlowChoice[]
  pickFlow(id: string): void
  practice: TypedLineView | null
  dictation: DictationBlind | DictationAnswer | null
  shadow: ShadowModeView | null
  practiceLabel: string
  dictationLabel: string
  notice: StudyState['notice']
  /** The line is typed as kana, with romaji or a Japanese keyboard. */
  japanese: boolean
  /** The app helps with typing: by a keyboard of its own, by hints and a guide. */
  hasHelp: boolean
  sound: boolean
  /** Answers whether the line took them. */
  type(keys: string): boolean
  /** The whole text of the phone's own keyboard; `fromNow` when it was just emptied. */
  typeText(text: string, fromNow?: boolean): void
  erase(): void
  hint(): void
  skipUnit(): void
  peek(): void
  /** Gives up, shows the written line, or goes on. */
  reveal(): void
  replay(): void
}
