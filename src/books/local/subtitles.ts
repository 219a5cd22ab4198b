import { studyHooks } from '@/analysis/study-hooks'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'
import { files } from '@/platform/files'
import { parseAss } from '@/transcripts/subtitles/ass'
import { splitBilingual } from '@/transcripts/subtitles/bilingual'
import type { Cue } from '@/transcripts/subtitles/cue'
import { overlapCueIndex } from '@/transcripts/subtitles/cue-search'
import { decodeText, type Encoding } from '@/transcripts/subtitles/decode-text'
import { parseSrt } from '@/transcripts/subtitles/parse-srt'
import { parseVtt } from '@/transcripts/subtitles/vtt'
import { localPath } from './media-file'
import { endingOf } from './naming/file-kind'
import { type LocalSubtitles, subtitlesOf } from './store'

export type LocalCues = {
  cues: Cue[]
  /** The Chinese line of each cue that has one, where the file is in two languages. */
  zh?: (string | undefined)[]
  encoding: Encoding
  /** Another encoding may be the right one. */
  garbled: boolean
}

function parserOf(fileName: string): (text: string) => Cue[] {
  const ending = endingOf(fileName)
  if (ending === 'vtt') return parseVtt
  return ending === 'ass' || ending === 'ssa' ? parseAss : parseSrt
}

export function readLocalCues(
  bytes: Uint8Array,
  { name, offsetMs, encoding: chosen }: Omit<LocalSubtitles, 'file'>,
): LocalCues {
  const { text, encoding, suspicious } = decodeText(bytes, chosen)
  const all = parserOf(name)(text)
  const { ja, latin = [], zh } = splitBilingual(all)
  const studied = ja.length > 0 ? ja : latin
  const isBilingual = studied.length > 0 && zh.length > 0
  return {
    cues: (isBilingual ? studied : all).map(cue => shifted(cue, offsetMs)),
    ...(isBilingual && {
      zh: studied.map(({ begin, end }) => zh[overlapCueIndex(zh, begin, end)]?.text),
    }),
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
  return path && files.info(path) ? readLocalCues(await files.readBytes(path), subtitles) : null
}

studyHooks.localSubtitles = localSubtitleCues
