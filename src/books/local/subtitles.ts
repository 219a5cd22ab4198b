import { indexCues } from '@/analysis/line-index'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'
import { localPath } from '@/core/files/media-file'
import { logKey, logReason } from '@/core/net/net-error'
import { files } from '@/platform/files'
import { chineseBeside, splitBilingual } from '@/transcripts/subtitles/bilingual'
import type { Cue } from '@/transcripts/subtitles/cue'
import type { Encoding } from '@/transcripts/subtitles/decode-text'
import { type LocalSubtitles, subtitlesOf } from './store'
import { parseSubtitles } from './subtitle-format'

export type LocalCues = {
  cues: Cue[]
  /** The Chinese line of each cue that has one, where the file is in two languages. */
  zh?: (string | undefined)[]
  encoding: Encoding
  /** Another encoding may be the right one. */
  garbled: boolean
}

export function readLocalCues(
  bytes: Uint8Array,
  { name, offsetMs, encoding: chosen }: Pick<LocalSubtitles, 'name' | 'offsetMs' | 'encoding'>,
  /** Lines of a Chinese file of its own. */
  chinese: readonly Cue[] = [],
): LocalCues {
  const { cues: all, encoding, suspicious } = parseSubtitles(bytes, name, chosen)
  const { ja, latin = [], zh: within } = splitBilingual(all)
  const studied = ja.length > 0 ? ja : latin
  const isBilingual = studied.length > 0 && within.length > 0
  const cues = isBilingual ? studied : all
  const zh = isBilingual ? within : chinese
  return {
    cues: cues.map(cue => shifted(cue, offsetMs)),
    ...(zh.length > 0 && { zh: chineseBeside(cues, zh) }),
    encoding,
    garbled: suspicious || all.length === 0,
  }
}

/** A saved line is known by when it begins in the file, so that it stays saved. */
function shifted(cue: Cue, offsetMs: number): Cue {
  if (offsetMs === 0) return cue
  const move = (ms: number) => Math.max(0, ms + offsetMs)
  return {
    ...cue,
    begin: move(cue.begin),
    end: move(cue.end),
    ...(cue.times && { times: cue.times.map(move) }),
    ref: cue.begin,
  }
}

/** Null for an item without a subtitle file. */
export async function localSubtitleCues(db: Db, itemKey: ItemKey): Promise<LocalCues | null> {
  const subtitles = subtitlesOf(db, itemKey)
  const path = subtitles && localPath(subtitles.file)
  if (!path || !files.info(path)) return null
  return readLocalCues(await files.readBytes(path), subtitles, await chineseCues(subtitles))
}

async function chineseCues({ chinese }: LocalSubtitles): Promise<Cue[]> {
  const path = chinese && localPath(chinese)
  return path && files.info(path) ? parseSubtitles(await files.readBytes(path), chinese).cues : []
}

/** Lets the search find the lines of a file that hasn't been opened since it got them. */
export async function indexSubtitles(db: Db, itemKey: ItemKey): Promise<void> {
  try {
    const read = await localSubtitleCues(db, itemKey)
    if (read?.cues.length) indexCues(db, itemKey, read.cues)
  } catch (error) {
    console.warn('[Tavolin] 字幕没进索引：', logKey(itemKey), logReason(error))
  }
}
