import { isTagged, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'

const NOT = /^(?:ない|ぬ|ん|へん)$/
/** Who is not 能看到 is 看不到, */
const CAN_REACH =
  /^能([^公召展张演外支付坐躺居感])(到|见|出|下|上|掉|住|开|起|回|[进出上下回过起]?[来去])$/
/** and who is not 看得见 看不见. */
const REACHES = /^([^不觉变显记获取值])得(?=[一-龥])/

const firstOf = (chinese: string) => chinese.split(/、(?![^（]*）)/)[0]!

/** 読めない is 不能读. */
function withoutAbility(tokens: readonly Token[], word: Word, chinese: string): string {
  const isNot = tokens
    .slice(word.tokenStart + 1, word.tokenEnd)
    .some(token => NOT.test(token.lemma))
  if (!isNot || !(/^[能会]/.test(chinese) || REACHES.test(chinese))) return chinese
  const able = firstOf(chinese)
  const unable = able.replace(CAN_REACH, '$1不$2').replace(REACHES, '$1不')
  return unable === able ? `不${able}` : unable
}

/** 高くないから is 不贵. かわいくない？ and かわいくない。 rather say that it's cute. */
function withoutQuality(tokens: readonly Token[], word: Word, chinese: string): string {
  const [quality, not, ending] = tokens.slice(word.tokenStart, word.tokenEnd)
  const next = tokens[word.tokenEnd]?.surface ?? '。'
  const isAsked = /^[か？?]/.test(next) || (!ending && /^[、。！…]/.test(next))
  const isDenied = quality!.surface.endsWith('く') && not?.lemma === 'ない' && !isAsked
  if (!isDenied || /^(?:（.*?）)?[不没无]|[ぁ-ん]/.test(chinese)) return chinese
  return firstOf(chinese).replace(
    /^(（.*?）)?(有?)/,
    (_, about = '', has) => about + (has ? '没' : '不'),
  )
}

/** What somebody can't do, and how something isn't. */
export const ifDenied = (tokens: readonly Token[], word: Word, chinese: string): string =>
  isTagged(tokens[word.tokenStart], '形容詞')
    ? withoutQuality(tokens, word, chinese)
    : withoutAbility(tokens, word, chinese)
