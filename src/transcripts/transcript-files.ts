import type { ItemKey } from '@/core/db/keys'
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
export async function localTranscriptCues(itemKey: ItemKey): Promise<Cue[] | null> {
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

/** The lines of the feed's transcript, where it has been fetched before. */
export async function cachedTranscriptCues(item: TranscriptItem): Promise<Cue[] | null> {
  const link = transcriptRefOf(item)
  const cached = link && (await readJson(transcriptCacheName(item.key)))
  if (!isRecord(cached) || cached.url !== link?.url || typeof cached.srt !== 'string') return null
  return cuesOf(cached.srt)
}

/**
 * The lines of the feed's transcript, fetched at the first time. Null when there is none with a
 * line in it; rejects when it is out of reach or broken.
 */
export async function transcriptCues(item: TranscriptItem): Promise<Cue[] | null> {
  const link = transcriptRefOf(item)
  return link && ((await cachedTranscriptCues(item)) ?? (await fetchCues(item.key, link)))
}

async function fetchCues(itemKey: ItemKey, { url, type }: TranscriptLink): Promise<Cue[] | null> {
  const { text } = await getText(url, { accept: `${type}, text/plain, */*`, decodeOther })
  const srt = transcriptToSrt(text, type)
  if (srt === null) return null
  await writeJson(transcriptCacheName(itemKey), { url, srt })
  return cuesOf(srt)
}

/** Servers seldom know the encoding of a subtitle file. */
const decodeOther: DecodeOther = (charset, bytes) =>
  charset === null ? decodeText(bytes).text : decodeCharset(charset, bytes)

function cuesOf(srt: string): Cue[] | null {
  const cues = parseSrt(srt)
  return cues.length > 0 ? cues : null
}
