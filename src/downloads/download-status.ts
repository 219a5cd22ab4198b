import type { ItemKey } from '@/core/db/keys'
import type { DbDownload } from '@/core/db/schema'
import { joinDot } from '@/core/labels'
import type { RowStatus } from '@/ui/kit/list-rows'
import type { MoreItem } from '@/ui/kit/overlays/more-menu'
import { downloader, requestDownload } from './audio-downloader'
import { downloadFailText } from './download-error'
import { type DownloadJob, percentOf } from './download-jobs'

/** The state of an episode's download, as a screen shows it. */
export type DownloadView = {
  kind: 'running' | 'queued' | 'done' | 'waitWifi' | 'stopped' | 'failed'
  pct: number
  /** Reason of the failure. */
  why: string
  bytes: number
  /** Whether the app started the download, rather than the user. */
  auto: boolean
}

const WAITING: Record<string, DownloadView['kind']> = {
  'wifi-only': 'waitWifi',
  stopped: 'stopped',
}

export function downloadView(row: DbDownload | null, job?: DownloadJob): DownloadView | null {
  const base = { why: '', bytes: row?.bytes ?? 0, auto: row?.origin === 'auto' }
  if (job) return { ...base, kind: job.running ? 'running' : 'queued', pct: job.pct }
  if (!row) return null
  const { state, errorCode, bytes, total } = row
  if (state === 'done') return { ...base, kind: state, pct: 100 }
  const pct = percentOf(bytes, total)
  if (state !== 'failed') return { ...base, kind: state, pct }
  const kind = WAITING[errorCode ?? ''] ?? 'failed'
  return { ...base, kind, pct, why: kind === 'failed' ? downloadFailText(errorCode) : '' }
}

/** Returns the status line of an episode, or null if there is nothing to show. */
export function downloadStatus(view: DownloadView | null, more?: string): RowStatus | null {
  if (!view) return null
  const { kind, pct, why, auto } = view
  const doing = auto ? '准备' : '缓存'
  const text = (words: string) => joinDot(words, more)
  switch (kind) {
    case 'running':
      return { status: 'downloading', text: text(`${doing}中 ${pct}%`), progress: pct / 100 }
    case 'queued':
      return { status: 'downloaded', text: text(`等${doing}`) }
    case 'waitWifi':
      return { status: 'downloaded', text: text(`等 Wi-Fi ${doing}`) }
    case 'stopped':
      return { status: 'notDownloaded', text: text(`缓存停在 ${pct}%`) }
    case 'failed':
      return { status: 'failed', text: ['缓存失败', why].filter(Boolean).join('：') }
    case 'done':
      return null
  }
}

const AGAIN = { stopped: '接着缓存', waitWifi: '现在缓存', failed: '重新缓存' }

export function downloadMenuItems(itemKey: ItemKey, view: DownloadView | null): MoreItem[] {
  const fetch = (label: string): MoreItem => ({
    label,
    icon: 'data',
    groupStart: true,
    run: () => void requestDownload(itemKey),
  })
  const clear: MoreItem = {
    label: '清除缓存',
    icon: 'closeSmall',
    run: () => downloader.remove(itemKey),
  }
  if (!view) return [fetch('离线缓存')]
  switch (view.kind) {
    case 'running':
    case 'queued':
      return [
        {
          label: '停止缓存',
          icon: 'stop',
          groupStart: true,
          run: () => downloader.stop(itemKey),
        },
      ]
    case 'done':
      return [{ ...clear, groupStart: true }]
    default:
      return [fetch(AGAIN[view.kind]), clear]
  }
}
