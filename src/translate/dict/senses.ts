import type { DictEntry } from './entries'

const SENTENCE_END = /sentence[ -](end|final)|end of (a |the )?sentence/i

/** Codes of the senses that only words of this kind have. */
const CODES: readonly [kind: string, codes: string[]][] = [
  ['助詞', ['prt']],
  ['助動詞', ['aux', 'aux-adj']],
  ['名詞-接尾-助数詞', ['ctr']],
  ['名詞-接尾', ['suf', 'n-suf']],
]

type LineWord = { lemma: string; pos: string; posDetail: string }

/** Returns the senses for the card, starting with those that the word can have in its line. */
export function displaySenses(
  { senses, tags, notes }: Pick<DictEntry, 'senses' | 'tags' | 'notes'>,
  { lemma, pos, posDetail }: LineWord,
): string[][] {
  const [, wanted = []] = CODES.find(([kind]) => posDetail.startsWith(kind)) ?? []
  const isFinal = posDetail.startsWith('助詞-終助詞')
  const ranked = senses.map((glosses, i) => {
    const codes = tags[i]?.split(' ') ?? []
    const note = notes[i]
    const isOfKind = wanted.some(code => codes.includes(code))
    const ranks = [
      lemma === 'あげる' && pos === '動詞' && glosses.includes('to give'),
      isOfKind,
      isOfKind && !codes.includes('dial'),
      isFinal && SENTENCE_END.test([note ?? '', ...glosses].join(' ')),
    ]
    const [first = '', ...others] = glosses
    return {
      rank: ranks.reduce((sum, isTrue) => sum * 2 + Number(isTrue), 0),
      glosses: note ? [`(${note}) ${first}`, ...others] : glosses,
    }
  })
  return ranked.sort((a, b) => b.rank - a.rank).map(({ glosses }) => glosses)
}
