import { type ItemKey, withoutTrackers } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import { parseJson } from '@/core/db/stored-json'
import type { TranscriptLink } from '@/core/db/transcript-link'
import { readJson, uniqueName, writeJson } from '@/core/files/study-cache'
import { isRecord } from '@/core/is-record'
import { decodeCharset } from '@/core/net/decode-charset'
import { type DecodeOther, getText } from '@/core/net/get-text'
import { logKey, logReason } from '@/core/net/net-error'
import { files } from '@/platform/files'
import { placePath } from '@/platform/files/places'
import { withChineseBeside } from './subtitles/bilingual'
import type { Cue } from './subtitles/cue'
import { decodeText } from './subtitles/decode-text'
import { parseSrt } from './subtitles/parse-srt'
import { transcriptToSrt } from './subtitles/srt'

// An item's own transcript, made by recognition or shared by others, and what is known about the
// audio that it belongs to; and the transcript that its feed offers.

const FOLDER = placePath('documents/transcripts')

export const localTranscriptName = (itemKey: ItemKey): string => `${uniqueName(itemKey)}.srt`

const srtPath = (itemKey: ItemKey) => `${FOLDER}/${localTranscriptName(itemKey)}`

export const localTranscriptNames = (): Set<string> => new Set(files.list(FOLDER))

export const transcriptBytes = (): number | null => files.folderBytes(FOLDER)

export const saveLocalTranscript = (itemKey: ItemKey, srt: string): Promise<void> =>
  files.write(srtPath(itemKey), srt)

/** Null when there is none with a line in it. */
export async function localTranscriptCues(itemKey: ItemKey): Promise<readonly Cue[] | null> {
  try {
    return cuesOf((await files.readText(srtPath(itemKey))) ?? '')
  } catch (error) {
    console.warn('[Tavolin] 字幕文件读不出来：', logKey(itemKey), logReason(error))
    return null
  }
}

export const dropLocalTranscript = (itemKey: ItemKey): Promise<void> =>
  files.remove(srtPath(itemKey))

export type AlignFiles = {
  /** The signature of the audio that the transcript is timed against. */
  standard: string
  /** How the audio on this device relates to it. */
  state: string
  /** Is there when the transcript came from others. */
  shared: string
  /** Is there when such a transcript turned out to belong to another recording. */
  rejected: string
}

export function localAlignFilesOf(itemKey: ItemKey): AlignFiles {
  const path = `${FOLDER}/${uniqueName(itemKey)}`
  return {
    standard: `${path}.tasg`,
    state: `${path}.align.json`,
    shared: `${path}.shared`,
    rejected: `${path}.rejected`,
  }
}

type TranscriptItem = Pick<DbItem, 'key' | 'transcript'>

/** The transcript that the item's feed names. */
export function transcriptRefOf({ transcript }: Pick<DbItem, 'transcript'>): TranscriptLink | null {
  const link = parseJson(transcript ?? '')
  if (!isRecord(link)) return null
  const { url, type, language } = link
  if (typeof url !== 'string' || typeof type !== 'string') return null
  return { url, type, ...(typeof language === 'string' && { language }) }
}

export const transcriptCacheName = (itemKey: ItemKey): string =>
  `${uniqueName(itemKey)}.transcript.json`

type Kept = {
  /** Where the lines came from. */
  url: string
  /** The audio of the episode at that time; unknown to earlier versions. */
  audioUrl?: unknown
  cues: readonly Cue[]
}

/** Only who reads them again waits until they are kept. */
const keeping = new Map<ItemKey, Promise<void>>()

async function keptTranscript(itemKey: ItemKey): Promise<Kept | null> {
  await keeping.get(itemKey)
  const kept = await readJson(transcriptCacheName(itemKey))
  if (!isRecord(kept) || typeof kept.url !== 'string' || typeof kept.srt !== 'string') return null
  const cues = cuesOf(kept.srt)
  return cues && { url: kept.url, audioUrl: kept.audioUrl, cues }
}

/** The lines of the feed's transcript, where it has been fetched before. */
export async function cachedTranscriptCues(item: TranscriptItem): Promise<readonly Cue[] | null> {
  const link = transcriptRefOf(item)
  const kept = link && (await keptTranscript(item.key))
  return kept && kept.url === link?.url ? kept.cues : null
}

/**
 * The lines of the feed's transcript, fetched at the first time and when it has moved or belongs to
 * other audio. Null when there is none with a line in it; rejects when it is out of reach or broken
 * and was never had. `isDownloaded` tells that the audio is on the device: when the feed has replaced
 * the episode since, its old lines go on with its old audio.
 */
export async function transcriptCues(
  item: TranscriptItem & Pick<DbItem, 'audioUrl'>,
  isDownloaded = false,
): Promise<readonly Cue[] | null> {
  const link = transcriptRefOf(item)
  if (!link) return null
  const kept = await keptTranscript(item.key)
  const isReplaced = kept?.audioUrl !== undefined && fileOf(kept.audioUrl) !== fileOf(item.audioUrl)
  if (kept && (isReplaced ? isDownloaded : kept.url === link.url)) return kept.cues
  try {
    const cues = await fetchCues(item, link)
    if (cues) return cues
  } catch (error) {
    if (!kept) throw error
  }
  return kept?.cues ?? null
}

const fileOf = (audioUrl: unknown) => withoutTrackers(String(audioUrl))

async function fetchCues(
  { key, audioUrl }: Pick<DbItem, 'key' | 'audioUrl'>,
  { url, type }: TranscriptLink,
): Promise<readonly Cue[] | null> {
  const { text } = await getText(url, { accept: `${type}, text/plain, */*`, decodeOther })
  const srt = transcriptToSrt(text, type)
  if (srt === null) return null
  keeping.set(key, writeJson(transcriptCacheName(key), { url, audioUrl, srt }))
  return cuesOf(srt)
}

/** Servers seldom know the encoding of a subtitle file. */
const decodeOther: DecodeOther = (charset, bytes) =>
  charset === null ? decodeText(bytes).text : decodeCharset(charset, bytes)

function cuesOf(srt: string): readonly Cue[] | null {
  const cues = withChineseBeside(parseSrt(srt))
  return cues.length > 0 ? cues : null
}
