import { isChinese, isJapanese, studyLangOfTrack } from '@/core/lang/packs'
import { getText } from '@/core/net/get-text'
import type { CaptionTrack } from '@/transcripts/track-choice'
import { captionsUrl, watchUrl } from './addresses'
import { at, labelOf, listAt, textAt } from './page-data'

export type OfferedTrack = CaptionTrack & { url: string }

/** Why the site doesn't show a video, and with it its captions, to whoever asks. */
export type Withheld =
  /** Only to people it knows. Its player may play the video all the same. */
  | 'login'
  /** It hasn't begun yet. */
  | 'upcoming'
  | 'refused'

export type VideoInfo = {
  withheld: Withheld | null
  /** In languages that can be studied. */
  tracks: OfferedTrack[]
  /** The language spoken, where the page says so. */
  lang: string | null
  channelId: string | null
  channelName: string
}

export async function fetchVideoInfo(videoId: string): Promise<VideoInfo> {
  const { text } = await getText(watchUrl(videoId))
  const info = readWatchPage(text)
  if (!info) throw new Error('the watch page holds no video')
  return info
}

const WITHHELD: Readonly<Record<string, Withheld>> = {
  LOGIN_REQUIRED: 'login',
  AGE_CHECK_REQUIRED: 'login',
  AGE_VERIFICATION_REQUIRED: 'login',
  LIVE_STREAM_OFFLINE: 'upcoming',
}

/** Null for a page without the data that the site's own player starts from. */
export function readWatchPage(page: string): VideoInfo | null {
  const data = jsonAfter(page, /\bytInitialPlayerResponse\s*=\s*(?=\{)/)
  const status = textAt(data, 'playabilityStatus', 'status')
  if (status === undefined) return null
  const captions = at(data, 'captions', 'playerCaptionsTracklistRenderer')
  return {
    withheld: status === 'OK' ? null : (WITHHELD[status] ?? 'refused'),
    tracks: listAt(captions, 'captionTracks').flatMap(track => readTrack(track) ?? []),
    lang: spokenIn(listAt(data, 'streamingData', 'adaptiveFormats')),
    channelId: textAt(data, 'videoDetails', 'channelId') ?? null,
    channelName: textAt(data, 'videoDetails', 'author') ?? '',
  }
}

function readTrack(track: unknown): OfferedTrack | null {
  const code = textAt(track, 'languageCode') ?? ''
  const studied = studyLangOfTrack(code)
  const url = captionsUrl(textAt(track, 'baseUrl') ?? '')
  if (!url || !studied) return null
  // The site has several names for each of the ways in which Chinese is written.
  const lang = isChinese(studied) || isJapanese(studied) ? studied : code
  const kind = textAt(track, 'kind') === 'asr' ? 'asr' : 'manual'
  return { lang, kind, label: labelOf(at(track, 'name')) || lang, url }
}

/** Only a video with several sound tracks names their languages: "ja.4". */
function spokenIn(formats: unknown[]): string | null {
  const original = formats.find(format => at(format, 'audioTrack', 'audioIsDefault') === true)
  return textAt(original, 'audioTrack', 'id')?.replace(/\..*/, '') ?? null
}

/** The object that begins where the pattern ends, in the midst of a script. */
function jsonAfter(text: string, pattern: RegExp): unknown {
  const found = pattern.exec(text)
  if (!found) return undefined
  const start = found.index + found[0].length
  const marks = /"(?:[^"\\]+|\\.)*"|[{}]/g
  marks.lastIndex = start
  let depth = 0
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    if (mark[0] === '{') depth++
    if (mark[0] === '}') depth--
    if (depth === 0) return JSON.parse(text.slice(start, marks.lastIndex))
  }
  return undefined
}
