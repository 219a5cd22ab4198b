import { isTagged, type Token, textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { around, firstOf, wayAround } from './around'
import { deny, LASTS, OBLIGES_NOT, SAYS_DENIAL } from './denial'
import type { DictEntry } from './entries'
import { usesByTranslation } from './in-translation'
import { usesInLine } from './uses'
import type { GlossTable } from './words'

/** What somebody is made to do, which 飲ます says by itself. 让（给） is giving. */
const MADE = /^(?:让(?!（)|使(?!用))(?:……|人)?/
/** What somebody is made to feel: 感心させられる is 令人佩服, and 待たされる 被迫等. */
const FELT =
  /^(?:佩服|钦佩|吃惊|惊|感动|感慨|感受|体会|痛感|思考|反省|失望|着急|焦急|烦|紧张|信服|认识到|想起|意识到|发觉|发现|明白|注意到)/
const MAKES = /[让使令逗惹被]|叫……|^(?:（.*?）)?给/
/** お前に会わせられる人 is 能介绍给你的人. */
const ALLOWS = /^(?!.*(?:被|逼|[让叫要]我|令|使)).*(?:能|可以)/
/** 受欢迎 needs no 被, and （先を越される） explains all that stands there. */
const SAYS_VOICE =
  /被|^有人|(?<!^给)……|让(?!（)|使(?!用)|(?<![接感忍享承])受(?!伤)|获[救批准]|挨|遭|中[枪弹]|惹|逗|令|据说|得到|上当|忙于|只剩|^能|^没(?!收)|^[^、]*(?:不|无法)|[ぁ-ん]/

/** 影響される is 受影响. */
const RECEIVED = /^(?:影响|喜爱|欢迎|关注|尊敬|信任)/

/** Many verbs have words of their own for that: 喝多了, 用太多. */
const SAYS_TOO_MUCH = /太|多|过|[ぁ-ん]/
/** What 完 and 过头 stand behind: 看完, 笑过头. 吃掉 says by itself how it ended. */
const ENDS = /^((?:（.*?）)?[^、（…]*[^、（…完了好掉到尽过来去出有上下])(?=[、（]|$)/
/** What endings that deny are in verb-endings.txt. */
const DENIES = /^(?:不(?:用|可能|（吗）)?|没|别)$/
/** In 仗着有钱（金に物を言わせる） the name has the voice too. */
const NAMED_PLAINLY = /（[^（]*(?:[うくぐすつぬぶむ]|[^せれ]る)）$/

/** What somebody is made to do by others: 行かされる is 被迫去. */
function forced(chinese: string, translation: string): string {
  if (/^[被令引]/.test(chinese)) return chinese
  const plain = chinese.replace(MADE, '')
  if (FELT.test(plain)) return `令人${plain}`
  // Nobody minds the 弁当 of 持たされた弁当.
  return (/[让叫要]我/.test(translation) ? '让我' : '被迫') + plain
}

const BEFALLS = /被(?![炉子褥套单窝])|挨|遭|受到?/
const IS_ABLE = /(?<![智功技性可])能|敢|没法|无法|没办法|可以/

/** Whether 話しかけられない is 没被 or 没能搭话, where the translation says it with the same words. */
function voiceIn(translation: string, said: string): '被' | '能' | null {
  const ways = said.replace(/（.*?）|……/g, '').split(/[、；]/)
  const way = ways.find(each => each.length > 1 && translation.includes(each))
  if (!way) return null
  const ahead = translation.slice(0, translation.indexOf(way)).replace(/^.*[，。！？；]/s, '')
  if (BEFALLS.test(ahead) === IS_ABLE.test(ahead)) return null
  return IS_ABLE.test(ahead) ? '能' : '被'
}

/** 就任される honors whoever takes office, and 反対される is 被反对. */
const isHonored = (line: AnalyzedLine, first: Token, isByItself: boolean) =>
  isByItself && isTagged(first, '名詞-サ変接続') && !BEFALLS.test(line.chinese ?? '被')

/** 跟……说 is 说 where somebody is made to do it. */
const made = (said: string) =>
  MAKES.test(said) || /[ぁ-ん]/.test(said.replace(NAMED_PLAINLY, ''))
    ? said
    : `让……${said.replace(/^[跟对给]……/, '')}`

function tooMuch(said: string, translation: string): string {
  if (SAYS_TOO_MUCH.test(said)) return said
  if (LASTS.test(said)) return `太${said}`
  return said.replace(ENDS, translation.includes('太多') ? '$1太多' : '$1过头')
}

/** What each ending does to a word, by the rows of scripts/make-zh-gloss/uses/verb-endings.txt. */
function endingsOf(line: AnalyzedLine, word: Word, table: GlossTable) {
  let end = word.start
  return line.tokens.slice(word.tokenStart, word.tokenEnd).flatMap((token, i) => {
    const start = end
    end += token.surface.length
    if (i === 0) return []
    const tokenStart = word.tokenStart + i
    const posDetail = `接尾-${token.posDetail}`
    const ending = { ...token, posDetail, start, end, tokenStart, tokenEnd: tokenStart + 1 }
    return [{ lemma: token.lemma, does: usesInLine(table, line, ending)?.here ?? '' }]
  })
}

/** `isAble` where the dictionaries explain 嗅げる by 嗅ぐ. */
type Formed = { word: Word; entry: DictEntry | null; isAble: boolean }

/**
 * Says first what the endings make of a word: 盗まれた：被偷, then 偷. 行かされる is 被迫去, and
 * 食べたくない 不想吃.
 */
export function withItsForm(
  line: AnalyzedLine,
  formed: Formed,
  glosses: readonly string[],
  table: GlossTable | null,
): readonly string[] {
  const [here, ...others] = glosses
  if (!here || !table) return glosses
  const { word } = formed
  // 言え is 说, whatever 言える is.
  if (
    isTagged(word, '動詞') &&
    line.tokens[word.tokenEnd - 1]!.conj === '命令ｅ' &&
    /^[能会]./.test(here)
  )
    return [here.replace(/^[能会]/, ''), ...others]
  const said = inItsForm(line, formed, here, table)
  if (said === here) return glosses
  // Of what 冷 is said stands behind the plain word, as do other words for the same.
  return [`${word.surface}：${firstOf(said.replace(/^（.*?）/, ''))}`, ...glosses]
}

function inItsForm(
  line: AnalyzedLine,
  { word, entry, isAble }: Formed,
  here: string,
  table: GlossTable,
): string {
  const translation = (line.chinese ?? '').replace(/[”"’」』]+$/, '')
  const first = line.tokens[word.tokenStart]!
  const endings = word.surface.slice(first.surface.length)
  const isQuality = isTagged(first, '形容詞')
  const ahead = textOf(line.tokens.slice(0, word.tokenStart))
  // 本を開かず is about somebody who doesn't open it.
  const isByItself = / vi\b/.test(entry?.tags[0] ?? '') && !ahead.endsWith('を')
  const form = {
    translation,
    ahead,
    behind: textOf(line.tokens.slice(word.tokenEnd)),
    surface: word.surface,
    endings,
    isQuality,
    isByItself,
  }
  // The tokenizer takes the 行け of 行けない for a command, and the 出れ of 出れねえ for that of 出れば.
  const isTakenForOther = /^(?:命令ｅ|仮定形)$/.test(first.conj ?? '') && endings !== ''
  const isToGetIn =
    first.lemma === '入る' &&
    /^(?:基本形|未然形|連用形)$/.test(first.conj ?? '') &&
    first.reading.startsWith('はいれ')
  let said = (isAble || isTakenForOther || isToGetIn) && !SAYS_VOICE.test(here) ? `能${here}` : here
  let isMade = word.lemma.endsWith('す') && MADE.test(here)
  let isSettled = false
  for (const { lemma, does: usually } of endingsOf(line, word, table)) {
    const isPassive = /^ら?れる$/.test(lemma)
    const isForced = isPassive && isMade
    const voice =
      isPassive && !isMade && /^[被能]/.test(usually) ? voiceIn(translation, said) : null
    const does = voice ?? usually
    // らしい is 听说 or 好像, and いい （ていい）可以…….
    const meant = usesByTranslation(does, translation)[0]!.replace(
      /^（[ぁ-ん]+）才?|[；、？].*/g,
      '',
    )
    const way = wayAround(meant)
    isMade = does === '让……'
    if (isForced)
      said =
        lemma === 'られる' && ALLOWS.test(translation) ? `能${said}` : forced(said, translation)
    else if (isMade) said = made(said)
    else if (said.startsWith('（被）')) said = said.replace('（被）', '被')
    else if (does === '能' || (does === '被' && !isHonored(line, first, isByItself)))
      said = SAYS_VOICE.test(firstOf(said.replace(NAMED_PLAINLY, '')))
        ? said
        : (does === '被' && RECEIVED.test(said) ? '受' : does) + said
    else if (does === '太' && !isQuality) said = tooMuch(said, translation)
    else if (/(?:完|到一半)$/.test(meant)) {
      if (!SAYS_DENIAL.test(said) && !said.includes('一半'))
        said = said.replace(ENDS, meant.replace('……', '$1'))
    } else if (DENIES.test(meant)) said = isSettled ? said : deny(said, meant, form)
    else if (way === '得……' && OBLIGES_NOT.test(translation)) said = deny(said, '不', form)
    else if (way) said = around(way, said)
    isSettled ||= /^(?:只|得|能不能)……$/.test(way ?? '')
  }
  // 被甩（人） would be somebody else.
  return said.startsWith('被') ? said.replace('（人）', '') : said
}
