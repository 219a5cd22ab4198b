import type { CueAnalysis } from '@/analysis/episode'
import type { RuleHit } from '@/analysis/rules/engine/match'
import { isSpeechCat } from '@/analysis/rules/speech-cats'
import {
  type HitRange,
  hitRangesInTops,
  type LineCue,
  orderedHits,
  topStarts,
} from '@/ui/transcript/hits'
import { type CardBlock, inkRow, mergePunct, plainToken, textOf, tokensOf } from './card-blocks'
import { type CardEdit, lengthOf } from './edits'
import type { CardNote, InkSegment, ShareCardFace } from './types'

/** As much of a line as its card shows. */
export type CardCue = LineCue & {
  analysis: Pick<CueAnalysis, 'subtext'>
  zh?: string
}

/** Where a card's sentence comes from, in its two lines. */
export type CardSource = Pick<ShareCardFace, 'source' | 'meta'>

export function faceOfCue(key: string, cue: CardCue, { source, meta }: CardSource): ShareCardFace {
  const { blocks } = cue.analysis
  const text = cue.kanjiLine || textOf(blocks) || cue.text
  const point = hitRangesInTops(cue)[0]
  const explained = point ? orderedHits(cue)[point.no] : cue.analysis.hits[0]
  const note = explained ? noteOf(explained, cue.analysis.subtext[0]) : null
  return {
    key,
    text,
    words: markedWords(blocks, point),
    inputWords: tokensOf(blocks),
    ink: inkRows(text, blocks),
    zh: cue.zh ?? '',
    note,
    inkNote: note?.body ?? '',
    inkBrand: true,
    source,
    meta,
    origin: 'line',
  }
}

/** The words, with a "1" where the speech point ends that the note explains. */
function markedWords(blocks: readonly CardBlock[], point: HitRange | undefined) {
  const starts = topStarts(blocks)
  return mergePunct(
    blocks.map((block, i) => {
      const start = starts[i]!
      const isMarked = point && start < point.end && point.end <= start + block.top.length
      return { ...plainToken(block), ...(isMarked && { footnote: '1' }) }
    }),
  )
}

/** Only colloquial speech has a standard form; of grammar the rules know the meaning. */
const noteOf = (hit: RuleHit, subtext: RuleHit | undefined): CardNote => ({
  word: hit.text,
  ...(hit.to && isSpeechCat(hit.cat) && { reading: `→ ${hit.to}` }),
  ...(subtext?.mean && { actually: subtext.mean }),
  body: hit.mean || hit.catLabel,
})

/** A text without an analysis stands there as it is written. */
const inkRows = (text: string, blocks: readonly CardBlock[]): InkSegment[][] => [
  blocks.length > 0 ? inkRow(blocks) : [{ base: text }],
]

/** The card as the user has changed it. */
export function applyEdit(face: ShareCardFace, edit: CardEdit | null | undefined): ShareCardFace {
  if (!edit) return face
  const { text, blocks = [] } = edit
  const { note } = face
  const isGone = note?.word !== undefined && !text.includes(note.word)
  const typed = edit.note.trim()
  // What explains a word goes with it; what the user has written themselves stays.
  const body = isGone && typed === note.body ? '' : typed
  const texts = { text, zh: edit.zh.trim(), note: editedNote(isGone ? null : note, body) }
  if (text === face.text) {
    const isOwnNote = body !== (note?.body ?? null)
    return { ...face, ...texts, inkNote: isOwnNote ? body : face.inkNote }
  }
  // The fixed rows are those of the text that was there.
  const { lines: _, ...rest } = face
  const words = tokensOf(blocks)
  return {
    ...rest,
    ...texts,
    words,
    inputWords: words,
    ink: inkRows(text, blocks),
    inkNote: body,
  }
}

function editedNote(note: CardNote | null, body: string): CardNote | null {
  if (!body && !note?.actually) return null
  return { ...note, body }
}

/** The size of the text in the paper style, in pixels of the finished picture. */
export function paperSize(text: string): number {
  const length = lengthOf(text)
  if (length <= 24) return 60
  return length <= 40 ? 50 : 42
}

/** The same in the ink style. */
export function inkSize(text: string): number {
  const length = lengthOf(text)
  if (length <= 22) return 80
  return length <= 44 ? 64 : 50
}
