import type { WordBlock } from '@/analysis/blocks'
import type { SpeechCat } from '@/analysis/rules/speech-cats'
import type { LineCue } from './hits'

/**
 * Builds a line from words separated by "/". A word in kanji has its reading after "|"; a katakana
 * word can have its English there. `points` are speech points by their written text.
 */
export function lineOf(words: string, points: Record<string, SpeechCat> = {}): LineCue {
  let end = 0
  const blocks = words.split('/').map((word): WordBlock => {
    const [written, note] = word.split('|') as [string, string?]
    const start = end
    end += written.length
    const place = { start, end }
    if (/^[\p{P}\p{S}\s]+$/u.test(written)) {
      return { kind: 'punct', top: written, bottom: null, ...place }
    }
    if (!note) {
      const isKana = /[\u3040-\u30ff]/.test(written)
      return { kind: isKana ? 'kana' : 'word', top: written, bottom: null, ...place }
    }
    const isKatakana = /^[ァ-ヶー]+$/.test(written)
    return isKatakana
      ? { kind: 'katakana-en', top: written, bottom: note, ...place }
      : { kind: 'kanji', top: note, bottom: written, ...place }
  })
  const kanjiLine = words.replace(/\|[^/]*/g, '').replaceAll('/', '')
  const hits = Object.entries(points).map(([text, cat]) => {
    const start = kanjiLine.indexOf(text)
    const explained = { to: '', mean: '', origin: '', feel: '', ex: '' }
    return { start, end: start + text.length, text, cat, ...explained }
  })
  return {
    text: blocks.map(({ top }) => top).join(''),
    kanjiLine,
    analysis: { blocks, hits: hits as LineCue['analysis']['hits'], styles: [] },
  }
}
