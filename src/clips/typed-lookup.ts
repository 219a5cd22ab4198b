import { markTypedReadings, splitReadings } from '@/analysis/articles/inline-readings'
import { plainParagraphs } from '@/analysis/articles/plain-paragraphs'
import { isWordText } from '@/analysis/blocks'
import { analyzeCues, type StudyCue } from '@/analysis/item-study'
import { hasKana, hasKanji } from '@/analysis/tokens'
import { newClipId } from '@/core/db/accessors/clips'
import { onceKept } from '@/core/db/once-kept'
import { db } from '@/core/db/open'
import { studyingJapanese, studyLangNow } from '@/core/lang/current'
import { isJapanese, type StudyLang } from '@/core/lang/packs'
import { logReason } from '@/core/net/net-error'
import { useNotice } from '@/core/state/notice'
import { hasChineseOnly } from '@/transcripts/subtitles/bilingual'
import { cueList } from '@/transcripts/subtitles/cue'
import { cleanClipText, isCutInClip, saveClip, TYPED_SOURCE } from './clip-store'
import { CLIP_NOTICE, TYPED_TEXT } from './clip-text'

// The user types or pastes a text, and gets its one word explained or the whole of it with readings.

export type TypedResult =
  | { kind: 'word'; cue: StudyCue /** Its place in the line. */; block: number }
  | { kind: 'passage'; cues: readonly StudyCue[]; text: string; isCut: boolean }

/** By which typed texts are known where items have their keys. */
export const TYPED_ID = 'typed'

export const typedPlaceholder = () =>
  studyingJapanese() ? '查词，或粘贴一段日文' : '查词，或粘贴一段原文'

const tell = (text: string) => useNotice.getState().show(text)

/** A text of characters alone may be either, as long as Japanese has them all. */
const hasJapanese = (text: string): boolean =>
  hasKana(text) || (hasKanji(text) && !hasChineseOnly(text))

/** Null when there is nothing to show; a notice says why. `known` is the language of the text. */
export async function convertTyped(typed: string, known?: StudyLang): Promise<TypedResult | null> {
  const text = cleanClipText(typed)
  const lang = known ?? studyLangNow()
  if (text === '') return null
  // Of a text that is known to be Japanese it may be all in letters: SNS.
  if (!known && isJapanese(lang) && !hasJapanese(text)) {
    tell(TYPED_TEXT.notJapanese)
    return null
  }
  const cues = await analyzed(text, lang)
  if (!cues) {
    tell(TYPED_TEXT.failed)
    return null
  }
  if (cues.every(cue => wordsOf(cue).length === 0)) {
    tell(isJapanese(lang) ? TYPED_TEXT.nothing : TYPED_TEXT.nothingOther)
    return null
  }
  const [cue] = cues
  const [block, ...others] = cue ? wordsOf(cue) : []
  const isWord = cues.length === 1 && others.length === 0
  return cue && block !== undefined && isWord
    ? { kind: 'word', cue, block }
    : { kind: 'passage', cues, text, isCut: isCutInClip(typed) }
}

async function analyzed(text: string, lang: StudyLang): Promise<StudyCue[] | null> {
  try {
    const read = markTypedReadings(plainParagraphs(text)).map(splitReadings)
    const cues = cueList(read.map(line => ({ begin: 0, end: 0, ...line })))
    const study = await analyzeCues(TYPED_ID, cues, lang)
    return study.map(cue => ({ ...cue, sourceLang: lang }))
  } catch (error) {
    console.warn('[Tavolin] 手动输入没转出来：', logReason(error))
    return null
  }
}

/** The places of the blocks that are no punctuation. */
const wordsOf = ({ analysis }: StudyCue): number[] =>
  analysis.blocks.flatMap(({ top }, i) => (isWordText(top) ? i : []))

export function saveTypedClip(exact: string): void {
  const origin = { url: TYPED_SOURCE, title: '', prefix: '', suffix: '' }
  const outcome = saveClip(db, { id: newClipId(), ...origin, exact })
  void onceKept(() => tell(CLIP_NOTICE[outcome]))
}
