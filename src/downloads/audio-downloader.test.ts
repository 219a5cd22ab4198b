import { beforeEach, expect, it, vi } from 'vitest'
import { listDownloads } from '@/core/db/accessors/downloads'
import { setProgress } from '@/core/db/accessors/progress'
import { saveSourcePref } from '@/core/db/accessors/source-prefs'
import { db } from '@/core/db/open'
import { downloads, items, sourcePrefs } from '@/core/db/schema'
import { LIVE_DEFAULTS, useSettings } from '@/core/settings/settings'
import { clearFiles } from '@/platform/files/empty-files'
import { remoteFiles } from '@/playback/audio/samples/remote-audio'
import { cachedTranscriptCues } from '@/transcripts/transcript-files'
import { downloader, requestDownload, trimNow } from './audio-downloader'
import { installDownloadHooks } from './testing'

vi.mock('@/platform/http', () => import('@/playback/audio/samples/remote-audio'))
vi.mock('@/platform/notifications', () => ({ notifications: {} }))
vi.mock('@/core/db/open')

const LINES = 'https://a.example/lines.srt'
const transcript = JSON.stringify({ url: LINES, type: 'application/srt' })

beforeEach(async () => {
  await clearFiles()
  for (const table of [items, downloads, sourcePrefs]) db.delete(table).run()
  useSettings.setState({ s: LIVE_DEFAULTS })
  const srt = '1\n00:00:01,000 --> 00:00:02,000\n海だ\n'
  remoteFiles.set(LINES, { bytes: new TextEncoder().encode(srt) })
  for (const [day, key] of ['s#old', 's#new', 's#newest'].entries()) {
    const audioUrl = `https://a.example/${day}.mp3`
    remoteFiles.set(audioUrl, { bytes: new Uint8Array(100) })
    const item = { key, sourceKey: 's', kind: 'episode', title: key, audioUrl, transcript } as const
    db.insert(items)
      .values({ ...item, publishedAt: day })
      .run()
  }
})

const storedDownloads = () => listDownloads(db).map(({ itemKey, state }) => `${itemKey} ${state}`)

async function download(key: string) {
  await requestDownload(key)
  await vi.waitFor(() => expect(storedDownloads()).toContain(`${key} done`))
}

it('downloads the transcript with the audio, even if the network came later', async () => {
  const there = new Map(remoteFiles)
  remoteFiles.clear()
  await requestDownload('s#new')
  await vi.waitFor(() => expect(storedDownloads()).toEqual(['s#new failed']))
  for (const [address, file] of there) remoteFiles.set(address, file)
  downloader.retryWaiting()
  const item = { key: 's#new', transcript }
  await vi.waitFor(async () => expect(await cachedTranscriptCues(item)).toHaveLength(1))
})

it('keeps an older episode that the user requests, even if only the newest is kept', async () => {
  saveSourcePref(db, 's', { keep1: true })
  await download('s#old')
  trimNow()
  expect(storedDownloads()).toEqual(['s#old done'])
  await download('s#newest')
  expect(storedDownloads()).toEqual(['s#newest done'])
})

it('keeps audio that is playing or being transcribed, even if it was finished', async () => {
  await download('s#old')
  setProgress(db, 's#old', { positionMs: 0, done: true })
  installDownloadHooks({ inUse: () => ['s#old'] })
  trimNow()
  expect(storedDownloads()).toEqual(['s#old done'])
  installDownloadHooks()
  trimNow()
  expect(storedDownloads()).toEqual([])
})
