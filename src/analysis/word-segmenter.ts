import { isChinese, type StudyLang } from '@/core/lang/packs'
import { assets } from '@/platform/assets'
import { readWordList, segmentWords } from './word-list'

// Chinese and Thai are written without spaces. Browsers can segment their words; phones need a word
// list.

/** Segments a run of letters into words. */
export type SegmentWords = (run: string) => string[]

type Script = 'th' | 'zh'

const LISTS: Record<Script, () => number> = {
  th: () => require('../../assets/dict/thaidict.dat'),
  zh: () => require('../../assets/dict/cjdict.dat'),
}

const scriptOf = (lang: StudyLang): Script | null =>
  lang === 'th' ? lang : isChinese(lang) ? 'zh' : null

const segmenters = new Map<Script, Promise<SegmentWords>>()

async function loadSegmenter(script: Script): Promise<SegmentWords> {
  if ('Segmenter' in Intl) {
    const segmenter = new Intl.Segmenter(script, { granularity: 'word' })
    return run => Array.from(segmenter.segment(run), part => part.segment)
  }
  const list = readWordList(await assets.readText(LISTS[script]()))
  return run => segmentWords(list, run)
}

/** Returns the function that segments a language's words, or null if it has spaces between them. */
export async function wordSegmenterOf(lang: StudyLang): Promise<SegmentWords | null> {
  const script = scriptOf(lang)
  if (!script) return null
  const segmenter = segmenters.get(script) ?? loadSegmenter(script)
  segmenters.set(script, segmenter)
  try {
    return await segmenter
  } catch (error) {
    // The next call tries again.
    segmenters.delete(script)
    throw error
  }
}
