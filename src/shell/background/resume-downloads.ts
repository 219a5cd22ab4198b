import { db } from '@/core/db/open'
import { onSettingsSet } from '@/core/settings/settings'
import { downloader, trimNow } from '@/downloads/audio-downloader'
import { dropMissingAudio, migrateAudioRoot } from '@/downloads/offline-audio'
import { onFront } from '@/platform/app-state'
import { combineCleanups } from '@/platform/combine-cleanups'
import { network } from '@/platform/network'
import { useNowPlaying } from '@/playback/core/now-playing'
import { removeLeftovers } from '../start/user-files'
import { runSoon, useRoutine } from '../use-routine'

/** Resumes downloads, and tidies the downloaded audio. */
export const useResumeDownloads = () => useRoutine(startDownloads)

export function startDownloads(): () => void {
  return combineCleanups(
    tidySoon(async () => {
      await migrateAudioRoot()
      dropMissingAudio()
      downloader.resumeAll()
      await downloader.retryWaiting()
      trimNow()
      await removeLeftovers(db)
    }),
    onFront(retrySoon),
    network.onReturn(retrySoon),
    onSettingsSet(({ wifiOnly }) => {
      if (wifiOnly === false) retrySoon()
    }),
    useNowPlaying.subscribe((now, before) => {
      if (now.itemKey !== before.itemKey) tidySoon(trimNow)
    }),
  )
}

const retrySoon = () =>
  tidySoon(async () => {
    dropMissingAudio()
    await downloader.retryWaiting()
  })

const tidySoon = (work: () => void | Promise<void>) =>
  runSoon(async () => {
    try {
      await work()
    } catch (error) {
      console.warn('[Tavolin] 下载的后台整理没做成：', error)
    }
  })
