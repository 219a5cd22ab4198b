import { joinDot, liveWords } from '@/core/labels'
import { isJapanese, type StudyLang } from '@/core/lang/packs'
import type { IconName } from '@/design/icons/Icon'
import type { ColorToken } from '@/design/theme'
import type { DemoPrep } from '@/scenes/data/prep'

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

type Stage = 'waiting' | 'running' | 'stopped'

export const demoStage = (prep: DemoPrep | undefined, isStopped: boolean): Stage => {
  if (isStopped) return 'stopped'
  const isWaiting = prep?.state === 'queued' && !prep.paused && prep.progress === 0
  return isWaiting ? 'waiting' : 'running'
}

/** For the demo world, which only pretends to transcribe. */
export function demoCard(stage: Stage, prep: DemoPrep | undefined): StatusCardView {
  const percent = Math.round(prep?.progress ?? 0)
  if (stage === 'stopped') {
    return {
      icon: 'autoPause',
      title: `转写停在 ${percent}%`,
      progress: percent / 100,
      fill: 'text3',
      body: '没有文稿和讲解',
      actions: [GO_ON],
    }
  }
  return {
    icon: 'subtitles',
    ...(stage === 'waiting'
      ? { title: liveWords('已下载，等转写') }
      : {
          title: '这集还在转写',
          progress: percent / 100,
          progressText: joinDot(`${percent}%`, prep?.etaLabel),
        }),
    body: '转完出文稿和讲解',
    help: liveWords('第一次转写要先下载转写引擎，下载进度也显示在这里。'),
    actions: [STOP],
  }
}

export const stopQuestion = (stage: Stage, prep?: DemoPrep): string => {
  const kept = `已转好的 ${Math.round(prep?.progress ?? 0)}% 留着，`
  return `这集就没有文稿和讲解。${stage === 'waiting' ? '' : kept}之后在单集页能接着转。`
}

/** Only Japanese lines come with explanations. */
const UNEXPLAINED: Readonly<Record<string, string>> = {
  转完出文稿和讲解: '转完出文稿',
  没有文稿和讲解: '没有文稿',
  '这集就没有文稿和讲解。之后在单集页能接着转。': '这集就没有文稿。之后在单集页能接着转。',
}

/** The text as it is true of an item in that language. */
export const textFor = (text: string, lang: StudyLang): string =>
  (!isJapanese(lang) && UNEXPLAINED[text]) || text
