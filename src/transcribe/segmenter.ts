import { loadTokenizer } from '@/analysis/tokenizer/service'
import { wordSegmenterOf } from '@/analysis/word-segmenter'
import { studyLangOfTrack } from '@/core/lang/packs'
import type { Segmenter } from '@/transcripts/spoken/line-ends'

const toSegmenter =
  (split: (text: string) => readonly string[]): Segmenter =>
  text => {
    let index = 0
    return split(text).map(segment => {
      index += segment.length
      return { segment, index: index - segment.length }
    })
  }

/**
 * Returns the function that finds words in recognised speech, so that no line is split within one.
 * Undefined for languages written with spaces.
 */
export async function segmenter(language: string): Promise<Segmenter | undefined> {
  if (language === 'ja') {
    const { tokenize } = await loadTokenizer()
    return toSegmenter(text => tokenize(text).map(({ surface }) => surface))
  }
  const lang = studyLangOfTrack(language)
  const split = lang && (await wordSegmenterOf(lang))
  return split ? toSegmenter(split) : undefined
}
