import { onClearFiles, onNewSources, onOwnerChange } from '@/account/account'
import { initCore } from '@/analysis/setup'
import { appWorker } from '@/platform/app-worker'
// It gives the study of the user's own files their lines.
import '@/books/local/subtitles'
import { getItem } from '@/core/db/accessors/items'
import { db } from '@/core/db/open'
import { downloader, trimNow } from '@/downloads/audio-downloader'
import { askForNew } from '@/downloads/cellular-ask'
import { keepLines } from '@/downloads/keep-lines'
// It tells the page of a source how its downloads stand.
import '@/downloads/source-work'
import { installPrepWork } from '@/feeds/auto-prep/after-refresh'
import { adoptNewSources } from '@/feeds/refresh/refresh'
// These build on playback, which knows them only once they are loaded.
import '@/playback/core/live-transport'
import '@/playback/queue/play-queue'
import { stopStudy } from '@/player/study/run'
import { articleText } from '@/screens/article/full-text'
import { cleanShadow } from '@/study/shadow/takes'
import { transcriber } from '@/transcribe/app-runner'
import { refreshLocalModel } from '@/transcribe/local-models'
import { initMt } from '@/translate/mt'
import { forgetCoverTints } from '@/ui/skin/cover-tint'
import { removeFilesOf, removeLeftovers } from './user-files'

/** What the start of the app sets going in its engines. An engine that isn't built in is missing. */
export type Engines = {
  /** Deletes recordings of the learner's voice that are past their time. */
  cleanShadow(): void
  /** Gets machine translation ready; `isWanted` unless the user has switched it off. */
  initMt(isWanted: boolean): Promise<void>
  refreshLocalModel(): void
  transcribeRunner(): { resumeAll(): void }
  audioDownloader(): { resumeAll(): void; retryWaiting(): void }
  /** Deletes the files of episodes that nobody has had for a while. */
  removeLeftovers(): Promise<void>
  /** Keeps downloaded audio within the user's limits. */
  trimNow(): void
}

export const engines: Partial<Engines> = {
  ...{ cleanShadow, initMt, trimNow, refreshLocalModel },
  removeLeftovers: () => removeLeftovers(db),
  audioDownloader: () => downloader,
  transcribeRunner: () => transcriber,
}

initCore()

onOwnerChange(stopStudy)
onOwnerChange(cleanShadow)
onOwnerChange(downloader.changeOwner)
onOwnerChange(transcriber.changeOwner)
onClearFiles(owner => {
  downloader.stopAll()
  transcriber.stopAll()
  forgetCoverTints()
  return removeFilesOf(db, owner)
})
onClearFiles(appWorker.dropCovers)
onNewSources(() => void adoptNewSources(db))

installPrepWork({
  download(key) {
    void keepLines(key)
    return downloader.start(key, 'auto')
  },
  transcribe: key => transcriber.start(key, 'auto'),
  async fetchArticle(key) {
    const item = getItem(db, key)
    if (item) await articleText(db, item)
  },
  askCellular: keys => askForNew(keys, downloader.retryWaiting),
})
