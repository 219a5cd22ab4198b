import { onOwnerChange } from '@/account/account'
import { initCore } from '@/analysis/setup'
import { appWorker } from '@/platform/app-worker'
// It gives the study of the user's own files their lines.
import '@/books/local/subtitles'
// And this tells the language of books.
import '@/books/reading-shelf'
import { getItem } from '@/core/db/accessors/items'
import { db } from '@/core/db/open'
import { downloader, sparePlaying, trimNow } from '@/downloads/audio-downloader'
import { askForNew } from '@/downloads/cellular-ask'
// It tells the page of a source how its downloads stand.
import '../source-work'
import { installPrepWork } from '@/feeds/auto-prep/after-refresh'
import { resumeImport } from '@/feeds/opml/import-run'
import { adoptNewSources } from '@/feeds/refresh/refresh'
import { dropRemains } from '@/feeds/source/actions'
// These build on playback, which knows them only once they are loaded.
import { studyPlayback } from '@/playback/core/live-transport'
import { useNowPlaying } from '@/playback/core/now-playing'
import { takePlaceElsewhere } from '@/playback/core/playback'
import '@/playback/queue/play-queue'
import { articleText } from '@/feeds/articles/full-text'
import { forgetExplanations } from '@/player/explain/open'
import { stopStudy } from '@/player/study/run'
import { cleanShadow } from '@/study/shadow/takes'
import { transcriber } from '@/transcribe/app-runner'
import { refreshLocalModel } from '@/transcribe/local-models'
import { initMt } from '@/translate/mt'
import { forgetCoverTints } from '@/ui/skin/cover-tint'
import { engines } from './engine-part'
import { removeFilesOf, removeLeftovers } from './user-files'

engines.bring({
  cleanShadow,
  initMt,
  trimNow,
  refreshLocalModel,
  resumeImport,
  async removeFiles(owner) {
    downloader.stopAll()
    transcriber.stopAll()
    forgetCoverTints()
    await removeFilesOf(db, owner)
    await appWorker.dropCovers()
    await forgetExplanations()
  },
  removeLeftovers: () => removeLeftovers(db),
  audioDownloader: () => downloader,
  transcribeRunner: () => transcriber,
  followSources(ended) {
    for (const key of ended) dropRemains(key)
    void adoptNewSources(db)
  },
  followOtherDevices() {
    // Who studies a line stays with it.
    if (!studyPlayback.current()) void takePlaceElsewhere()
  },
})

initCore()
sparePlaying(() => useNowPlaying.getState().itemKey)

onOwnerChange(stopStudy)
onOwnerChange(cleanShadow)
onOwnerChange(downloader.changeOwner)
onOwnerChange(transcriber.changeOwner)

installPrepWork({
  download: key => downloader.start(key, 'auto'),
  transcribe: key => transcriber.start(key, 'auto'),
  async fetchArticle(key) {
    const item = getItem(db, key)
    if (item) await articleText(db, item)
  },
  askCellular: keys => askForNew(keys, downloader.retryWaiting),
})
