import { languageName } from '@/core/lang/language-name'
import { isChinese, isJapanese, studyLangOfTrack } from '@/core/lang/packs'
import type { CaptionTrack } from '@/transcripts/track-choice'
import { captionsUrl } from './addresses'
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
  /** The language spoken, where the site says so. */
  lang: string | null
  channelId: string | null
  channelName: string
}

const WITHHELD: Readonly<Record<string, Withheld>> = {
  LOGIN_REQUIRED: 'login',
  AGE_CHECK_REQUIRED: 'login',
  AGE_VERIFICATION_REQUIRED: 'login',
  LIVE_STREAM_OFFLINE: 'upcoming',
}

/** Reads what the site's players start from. Null for anything else. */
export function readVideoInfo(data: unknown): VideoInfo | null {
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

/** What a player gets from an address. */
export function trackBehind(url: string): OfferedTrack | null {
  const { searchParams } = new URL(url)
  const languageCode = searchParams.get('lang') ?? ''
  const name = { simpleText: languageName(languageCode) }
  return readTrack({ baseUrl: url, languageCode, kind: searchParams.get('kind'), name })
}

/** Only a video with several sound tracks names their languages: "ja.4". */
function spokenIn(formats: unknown[]): string | null {
  const original = formats.find(format => at(format, 'audioTrack', 'audioIsDefault') === true)
  return textAt(original, 'audioTrack', 'id')?.replace(/\..*/, '') ?? null
}
