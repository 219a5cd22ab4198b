import { LOCAL_TEXT } from '@/books/local/local-text'
import { joinDot, liveWords } from '@/core/labels'
import type { IconName } from '@/design/icons/Icon'
import type { ColorToken } from '@/design/theme'
import type { DemoPrep } from '@/scenes/data/prep'

export type CardAction = { kind: 'resume' | 'stop' | 'pickSubs'; icon: IconName; label: string }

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
  action?: CardAction
}

export const NONE: StatusCardView = {
  icon: 'subtitles',
  title: '还没有文稿',
  body: '可以先听，收藏的位置会记在下面',
}

/** For one of the user's own files, which can have subtitles of their own. */
export const ownFileCard = (canTranscribe: boolean): StatusCardView => ({
  ...NONE,
  ...(!canTranscribe && { body: LOCAL_TEXT.cantTranscribe }),
  action: { kind: 'pickSubs', icon: 'folder', label: LOCAL_TEXT.pickSubsFile },
})

export const UNREADABLE: StatusCardView = {
  icon: 'failed',
  title: '文稿没读出来',
  body: '没有文稿和讲解',
  action: { kind: 'resume', icon: 'reload', label: '重试' },
}

const STOP: CardAction = { kind: 'stop', icon: 'stop', label: '停止转写' }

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
      action: { kind: 'resume', icon: 'subtitles', label: '接着转写' },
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
    action: STOP,
  }
}

export const stopQuestion = (stage: Stage, prep: DemoPrep | undefined): string => {
  const kept = `已转好的 ${Math.round(prep?.progress ?? 0)}% 留着，`
  return `这集就没有文稿和讲解。${stage === 'waiting' ? '' : kept}之后在单集页能接着转。`
}
