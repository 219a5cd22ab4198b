import { isTagged, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import { type Dictionaries, isAbility, isWord } from './dictionaries'
import { NOUN } from './number-unit'

const AFTER_NOUN = /^(?:の|が|を|は|も|へ|だ|です|まで|から)$/

/** 引き出しの中: the tokenizer finds the verb there, and learners a drawer. */
function asNoun(tokens: readonly Token[], word: Word, dictionaries: Dictionaries): Word | null {
  const noun = { ...word, ...NOUN, lemma: word.surface }
  const isNoun =
    isTagged(word, '動詞') &&
    tokens[word.tokenStart]!.conj === '連用形' &&
    AFTER_NOUN.test(tokens[word.tokenEnd]?.surface ?? '') &&
    isWord(dictionaries, noun)
  return isNoun ? noun : null
}

const turned = (text: string, from: string, to: string): string | null => {
  const at = from.indexOf(text.at(-1)!)
  return at < 0 ? null : text.slice(0, -1) + to[at]
}

/** 待て！ is the command of 待つ; the tokenizer takes it for 待てる. */
function asCommand(tokens: readonly Token[], word: Word, dictionaries: Dictionaries): Word | null {
  const { surface, reading, lemma, tokenEnd } = word
  const isLast = /^(?:[、。！!？…ー]|よ|って)/.test(tokens[tokenEnd]?.surface ?? '。')
  if (!isTagged(word, '動詞') || lemma !== `${surface}る` || !isLast) return null
  const [verb, read] = [surface, reading].map(text =>
    turned(text, 'えけげせてねべめれ', 'うくぐすつぬぶむる'),
  )
  const isCommand = verb && read && isAbility(dictionaries, lemma)
  const plain = isCommand ? { ...word, lemma: verb, reading: read } : null
  return plain && isWord(dictionaries, plain) ? plain : null
}

/** お伝え is 伝える, and お名前 is 名前. */
function withoutHonorific(
  tokens: readonly Token[],
  word: Word,
  dictionaries: Dictionaries,
): Word | null {
  const { lemma } = word
  // お伝えします has its reading from all of its tokens.
  const { reading } = tokens[word.tokenStart]!
  if (!/^[おご御]../.test(lemma) || isWord(dictionaries, { lemma, reading })) return null
  const [form, read] = [lemma.slice(1), reading.slice(1)]
  const noun = [form, read]
  const verb = [`${form}る`, `${read}る`]
  const godan = [form, read].map(text => turned(text, 'いきぎしちにびみり', 'うくぐすつぬぶむる'))
  return (
    // お送りします is sending, and お便り a letter.
    (isTagged(word, '動詞') ? [verb, godan, noun] : [noun, verb, godan])
      .map(([lemma, reading]) => ({ ...word, lemma: lemma ?? '', reading: reading ?? '' }))
      .find(plain => isWord(dictionaries, plain)) ?? null
  )
}

/** The tokenizer has 接す for 接する. */
function asSuruVerb(word: Word, { entries: { byForm } }: Dictionaries): Word | null {
  const lemma = `${word.lemma}る`
  const isMeant = word.lemma.endsWith('す') && !byForm.has(word.lemma) && byForm.has(lemma)
  return isMeant ? { ...word, lemma } : null
}

/** The word under which the dictionaries explain another. */
export const plainWord = (tokens: readonly Token[], word: Word, dictionaries: Dictionaries): Word =>
  asNoun(tokens, word, dictionaries) ??
  asCommand(tokens, word, dictionaries) ??
  asSuruVerb(word, dictionaries) ??
  withoutHonorific(tokens, word, dictionaries) ??
  word
