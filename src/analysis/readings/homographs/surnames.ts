import { isTagged, type Lexicon, type Token } from '../../tokens'
import { changeEach } from '../rule'

/** By how much the noun is cheaper than the surname; 平野、来い is rather said to a person. */
const MORE_USUAL = 1950

const isEdge = (token: Token | undefined) => !token || token.pos === '記号'

/** 大金、持ってるの？ Before a comma, the dictionary takes what begins a sentence for a surname. */
export const noSurnames = (line: Token[], lexicon: Lexicon): Token[] =>
  changeEach((token, i, tokens) => {
    const isAlone = isEdge(tokens[i - 1]) && isEdge(tokens[i + 1])
    if (!isAlone || !isTagged(token, '名詞-固有名詞-人名-姓')) return null
    const entries = lexicon(token.surface).sort((a, b) => a.cost - b.cost)
    const surname = entries.find(({ posDetail }) => posDetail === token.posDetail)
    // せんだー is the drawl of a word, and not in the dictionary.
    if (!surname) return null
    const { cost, ...usual } = entries[0]!
    const isMeant = usual.posDetail === '名詞-一般' && cost + MORE_USUAL < surname.cost
    return isMeant ? usual : null
  })(line)
