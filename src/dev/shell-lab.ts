import { useNotice } from '@/core/state/notice'
import { useDownloadAsk } from '@/downloads/cellular-ask'
import { playInPlace, playQueue } from '@/playback/queue/play-queue'
import { openPlaylistPicker } from '@/playback/queue/playlists'
import { useQueueSheet } from '@/player/queue-sheet'

/** What lies over the pages, as the browser tests open it, by `page.evaluate`, on every page. */
const overlays = {
  openQueue: () => useQueueSheet.getState().set(true),
  openPicker: openPlaylistPicker,
  askForMobileData: useDownloadAsk.getState().set,
  notify: useNotice.getState().show,
  queue: playQueue,
  play: playInPlace,
}

declare global {
  var shell: typeof overlays
}

globalThis.shell = overlays
