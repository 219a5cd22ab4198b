import { ITEM } from '@/core/state/demo-ids'

/** What happens when a video is opened. Times are written as "4:12". */
export type VideoOutcome = {
  outcome: 'ready' | 'noJa' | 'blocked'
  position?: string
  /** Position of the video while its captions are loading. */
  loadingAt?: string
  duration?: string
  /** Defaults to manual captions. */
  subs?: 'manual' | 'asr'
  /** The embedded player's error: a title, a sentence and a link. */
  error?: { code: number; lines: [string, string, string] }
}

export const VIDEO_OUTCOME: Record<string, VideoOutcome> = {
  [ITEM.tokyoWeek]: { outcome: 'ready', position: '4:12', duration: '12:48', subs: 'manual' },
  [ITEM.gyomu]: { outcome: 'ready', loadingAt: '0:02', duration: '15:02' },
  [ITEM.roomtour]: { outcome: 'noJa', position: '1:05', duration: '9:31' },
  [ITEM.jikka]: {
    outcome: 'blocked',
    error: {
      code: 150,
      lines: ['视频无法播放', '视频所有者已禁止在其他网站上播放此视频', '在 YouTube 上观看'],
    },
  },
}
