import { KANA_NOUNS } from '../kana-words'
import { isInKana } from '../tokenizer/spaced-kana'
import { isTagged, type Lexicon, type Token } from '../tokens'
import { changeEach } from './rule'

// Books for small children write 木に登る as きにのぼる. The tokenizer knows き as 来, and て only as an
// ending.

/**
 * A noun of one letter, what it is, the particles behind it that show it, and the verbs or adjectives
 * with which alone it is meant.
 */
const NOUNS: readonly (readonly [kana: string, noun: string, particles: string, verbs?: string])[] =
  [
    ['は', '歯', 'を が', 'みがく いたい ぬける はえる ぐらぐら しろい'],
    ['て', '手', 'を が に の で'],
    ['き', '気', 'が を に', 'する つく つける ある あう なる いる つかう かわる とおい みじかい'],
    ['き', '木', 'を が に の は から も'],
    ['ひ', '火', 'を が に', 'つける つく けす きえる おこす もえる あてる かける あたる'],
    ['ひ', '日', 'を が に の は も'],
    ['め', '目', 'を が に の は から も で'],
    ['え', '絵', 'を が に の は も'],
    ['け', '毛', 'を が の は も'],
    ['ち', '血', 'を が', 'でる ながれる とまる すう はく'],
    ['と', '戸', 'を が', 'あける しめる たたく あく しまる'],
    ['み', '実', 'を が', 'なる たべる つける'],
    ['じ', '字', 'を が', 'かく よむ よめる じょうず へた きれい'],
    ['か', '蚊', 'に が', 'さす とぶ いる'],
  ]

const byKana = new Map<string, { noun: string; particles: string[]; verbs?: string[] }[]>()
for (const [kana, noun, particles, verbs] of NOUNS) {
  const row = { noun, particles: particles.split(' '), ...(verbs && { verbs: verbs.split(' ') }) }
  byKana.set(kana, [...(byKana.get(kana) ?? []), row])
}

/** Not behind ぼくんち, and not behind たべ, where て is an ending. */
const canFollow = (last: Token | undefined) =>
  !last ||
  ['記号', '連体詞', '副詞', '接続詞'].includes(last.pos) ||
  (isTagged(last, '助詞') && last.surface !== 'ん' && last.surface !== 'を') ||
  (isTagged(last, '形容詞') && last.conj === '基本形') ||
  isTagged(last, '名詞-副詞可能')

export const kanaNouns = changeEach(({ surface }, i, tokens) => {
  const nouns = surface.length === 1 && byKana.get(surface)
  const particle = tokens[i + 1]
  if (!nouns || !isTagged(particle, '助詞') || !canFollow(tokens[i - 1])) return null
  const behind = tokens[i + 2]?.lemma ?? ''
  const found = nouns.find(
    ({ particles, verbs }) =>
      particles.includes(particle!.surface) && (!verbs || verbs.includes(behind)),
  )
  return found ? { lemma: found.noun, pos: '名詞', posDetail: '名詞-一般', conj: undefined } : null
})

const BEHIND_NOUNS = /^(?:は|が|を|に|へ|の|も|と|で|から|まで|や|たち)$/
const GOING = /^(?:いく|くる|でかける|かえる|もどる|でる)$/

/** いえから is 家から, and no 言え, but とりにいく may be 取りに行く. */
const whollyInKana = changeEach(({ surface, pos }, i, tokens) => {
  // Behind a noun it is no reason.
  if (surface === 'から' && KANA_NOUNS.has(tokens[i - 1]?.surface ?? ''))
    return { posDetail: '助詞-格助詞-一般' }
  const noun = pos === '名詞' || surface.length < 2 ? null : KANA_NOUNS.get(surface)
  const [last, next, then] = [tokens[i - 1], tokens[i + 1], tokens[i + 2]]
  if (!noun || !canFollow(last) || !BEHIND_NOUNS.test(next?.surface ?? '')) return null
  if (next!.surface === 'に' && GOING.test(then?.lemma ?? '')) return null
  return { lemma: noun, pos: '名詞', posDetail: '名詞-一般', conj: undefined }
})

export const kanaWords = (tokens: Token[], lexicon: Lexicon): Token[] =>
  isInKana(tokens) ? whollyInKana(tokens, lexicon) : tokens
