import { isJapanese, type StudyLang } from '@/core/lang/packs'
import type { IconName } from '@/design/icons/Icon'
import type { ColorToken } from '@/design/theme'

export type CardAction = {
  kind: 'resume' | 'stop' | 'cancel' | 'prioritize' | 'install' | 'pickSubs'
  icon: IconName
  label: string
  /** What most users want to do here. */
  primary?: true
  disabled?: true
}

/** How far the transcript of an item is, and what can be done about it. */
export type StatusCardView = {
  icon: IconName
  title: string
  /** From 0 to 1. */
  progress?: number
  progressText?: string
  fill?: ColorToken
  body: string
  help?: string
  /** Tells above the actions that this device does it, for nothing. */
  isFree?: boolean
  actions?: readonly CardAction[]
}

export const STOP: CardAction = { kind: 'stop', icon: 'stop', label: '停止转写' }
export const GO_ON: CardAction = { kind: 'resume', icon: 'subtitles', label: '接着转写' }

/** Only Japanese lines come with explanations. */
const UNEXPLAINED: Readonly<Record<string, string>> = {
  转完出文稿和讲解: '转完出文稿',
  没有文稿和讲解: '没有文稿',
  '这集就没有文稿和讲解。之后在单集页能接着转。': '这集就没有文稿。之后在单集页能接着转。',
}

/** The text as it is true of an item in that language. */
export const textFor = (text: string, lang: StudyLang): string =>
  (!isJapanese(lang) && UNEXPLAINED[text]) || text
