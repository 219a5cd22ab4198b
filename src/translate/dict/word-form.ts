import { textOf } from '@/analysis/tokenizer/spaced-kana'
import { isTagged } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import type { DictEntry } from './entries'
import { usesInLine } from './uses'
import type { GlossTable } from './words'

/** Endings that leave the word what it is. */
const NEUTRAL =
  /^(?:て|で|た|だ|です|ます|う|てる|でる|いる|おる|する|くれる|くださる|来る|くる|行く|いく|みる|おく|とく|どく|てく|でく|しまう|ちゃう|じゃう|やる|あげる|やがる|もらう|もらえる|いただける|がる|いい|良い)$/

/** What somebody is made to do, which 飲ます says by itself. 让（给） is giving. */
const MADE = /^(?:让(?!（)|使(?!用))(?:……|人)?/
/** What somebody is made to feel: 感心させられる is 令人佩服, and 待たされる 被迫等. */
const FELT =
  /^(?:佩服|钦佩|吃惊|惊|感动|感慨|感受|体会|痛感|思考|反省|失望|着急|焦急|烦|紧张|信服|认识到|想起|意识到|发觉|发现|明白|注意到)/
/** 受欢迎 needs no 被, and （先を越される） explains all that stands there. */
const SAYS_VOICE =
  /被|(?<!^给)……|让(?!（)|使(?!用)|(?<![接感忍享承])受(?!伤)|获[救批准]|挨|遭|中[枪弹]|惹|逗|令|据说|得到|^能|^没(?!收)|^[^、]*不|[ぁ-ん]/

/** Who is not 能看到 is 看不到, */
const CAN_REACH =
  /^能([^公召展张演外支付坐躺居感])(到|见|懂|出|下|上|掉|住|开|起|回|完|[进出上下回过起]?[来去])了?$/
/** and who is not 看得见 看不见. */
const REACHES = /^([^能会不觉变显记获取值懂]{1,2})得(?=[一-龥])(?!太|很|这么|那么)/
/** What doesn't come about by itself: 鍵が開かない is 打不开, and 鍵を開けない 不打开. */
const COMES_ABOUT = new RegExp(
  `^(?=(?:${[
    '找到|达到|送到|收到|抽到|订到|抢到|买到|钓到|洗掉|改掉|擦掉|打开|解开|睁开|关上|合上|锁上|连上|跟上|追上|赶上|停住|止住',
    '提起|打起|照到|说中|猜中|抽中|取出来|填满|治好|修好|用完|卖完|做完|接通|停下来|静下来|定下来|降下来|想起来|想出来|长出来|听进去',
  ].join('|')})(?:$|（))(.)`,
)
/** Who doesn't find it is 找不到. */
const SUCCEEDS = /^(?!能|[感想受遇轮得拿]到|[^认看听想查猜]出)([一-龥])(到|见|懂|住|清|出)(?=$|（)/
/** What stands before the word as it is: 想吃, 希望……来, 容易用, 开始看. */
const WAYS = /^(?:想|希望……|容易|不容易|难以|可能会?|觉得|快要|开始|继续|一直|不停地|重新|互相)$/
/** Many verbs have words of their own for that: 喝多了, 用太多. */
const SAYS_TOO_MUCH = /太|多|过|[ぁ-ん]/
/** What 完 and 过头 stand behind: 看完, 笑过头. 吃掉 says by itself how it ended. */
const ENDS = /^((?:（.*?）)?[^、（…]*[^、（…完了好掉到尽过来去出有上下])(?=[、（]|$)/
/** Behind なかった and てない 没 tells that nothing happened, */
const HAPPENED =
  /なかっ|んかっ|でし(?!ょ)|[てで](?:い?(?:な[いくか]|ね[えぇー]|ませ|ん|へん)|おら[ずぬん])/
/** but who didn't know is 不知道. */
const LASTS = new RegExp(
  `^(?:${[
    '要|需要|知道|认识|明白|懂|觉得|认为|记得|喜欢|讨厌|爱|相信|担心|着急|在意|介意|关心|适合|合适|对(?!付|抗|待)|顺利',
    '希望(?!……)|盼望|愿意|感人|是|在(?!线)|像|够|饿|等于|值得|属于|存在',
  ].join('|')})`,
)
const SAYS_DENIAL =
  /[不没未]|陌生|失灵|^(?:少了|缺)|无(?!视|偿)|^(?:别|难以|难为|免)|^(?!想?让|希望|[跟对给用](?!的)|[想能]给).*……|[ぁ-ん]/
/** Of 在意（気にする） this only names what is explained. */
const NAMED = /（[^（]*[うくぐすつぬぶむる]）$/
/** In 仗着有钱（金に物を言わせる） the name has the voice too. */
const NAMED_PLAINLY = /（[^（]*(?:[うくぐすつぬぶむ]|[^せれ]る)）$/

/** What isn't handed over, 渡されてない, is 没交给, whoever was to do it. */
const NOT_DONE = /^ら?れ[てで]い?(?:な|ね|ませ|ん)/

/** 去喝一杯？ */
const ASKS_PLAINLY = /^[^不没别无未]+[？?]$/
const MAY_OBLIGE = /な(?:きゃ|くちゃ|いと)だ?$/
const OBLIGES = /得(?!到|很|了|住|出|起)|必须|该|要(?!是|不)/

const firstOf = (said: string) => said.split(/[、；](?![^（]*）)/)[0]!

/** 没有, 看不到, and 不看 where 看、读 is what isn't done. */
function denied(chinese: string, not: string, isByItself: boolean): string {
  const [, about = '', what = ''] = /^(（.*?）)?(.*?)(?:[、；](?![^（]*）).*)?$/.exec(
    chinese.replace(NAMED, ''),
  )!
  const unable = what
    .replace(CAN_REACH, '$1不$2')
    .replace(REACHES, '$1不')
    .replace(not === '不' ? SUCCEEDS : /^$/, '$1不$2')
  if (unable !== what) return about + unable
  if (isByItself && not === '不' && COMES_ABOUT.test(what))
    return about + what.replace(COMES_ABOUT, '$1不')
  if (what.startsWith('有'))
    return about + what.replace(/^有了?/, '没有').replace(/有(?=[一-龥])/, '')
  // 做好了 is over, and so is what 没做好 denies. 太拼了 is what one is told not to do.
  if (what.endsWith('了') && not !== '别')
    return `${about}${what.startsWith('太') ? '不' : '没'}${what.slice(0, -1)}`
  // What isn't over is 没完.
  if (what === '完') return `${about}没完`
  // できっこない is 不可能 and 能.
  return about + ((LASTS.test(what) && not === '没' ? '不' : not) + what).replace('能能', '能')
}

/** What somebody is made to do by others: 行かされる is 被迫去. */
function forced(chinese: string, translation: string): string {
  if (/^[被令引]/.test(chinese)) return chinese
  const plain = chinese.replace(MADE, '')
  if (FELT.test(plain)) return `令人${plain}`
  // Nobody minds the 弁当 of 持たされた弁当.
  return (/[让叫要]我/.test(translation) ? '让我' : '被迫') + plain
}

/** 对上 is 对不上 and 考虑 不考虑 where the line's translation says so. */
function deniedIn(translation: string, chinese: string): string | null {
  const [, about = '', what = '', thing = ''] = /^(（.*?）)?([^、；（]*)(（.*?）)?/.exec(chinese)!
  const torn = Array.from(what, (_, i) => `${what.slice(0, i)}不${what.slice(i)}`)
  const ways = [
    ...torn.slice(1),
    ...['没能', '不能', '没有', '没', '别', '不'].map(not => not + what),
  ]
  // 可能看不懂 has no 能看不懂, and 觉得不知道 no 得不知.
  const plain = translation.replaceAll('可能', '也许').replaceAll('觉得', '认为')
  // 加不完 has no 不完, which nobody says.
  const said = ways.find(way => way !== '不完' && plain.includes(way))
  return said ? about + said + thing : null
}

const BEFALLS = /被(?![炉子褥套单窝])|挨|遭|受到?/
const IS_ABLE = /能|敢|没法|无法|没办法|可以/

/** Whether 話しかけられない is 没被 or 没能搭话, where the translation says it with the same words. */
function voiceIn(translation: string, said: string): '被' | '能' | null {
  const ways = said.replace(/（.*?）|……/g, '').split(/[、；]/)
  const way = ways.find(each => each.length > 1 && translation.includes(each))
  if (!way) return null
  const ahead = translation.slice(0, translation.indexOf(way)).replace(/^.*[，。！？；]/s, '')
  if (BEFALLS.test(ahead) === IS_ABLE.test(ahead)) return null
  return IS_ABLE.test(ahead) ? '能' : '被'
}

/** もう売ってない is 不卖, and not 没卖, where the translation says so. */
function isNeverDone(translation: string, chinese: string): boolean {
  const what = firstOf(chinese.replace(/（.*?）/g, ''))
  return translation.includes(`不${what}`) && !translation.includes(`没${what}`)
}

/** What each ending does to a word, by the rows of scripts/make-zh-gloss/uses/verb-endings.txt. */
function endingsOf(line: AnalyzedLine, word: Word, table: GlossTable) {
  let end = word.start
  return line.tokens.slice(word.tokenStart, word.tokenEnd).map((token, i) => {
    const start = end
    end += token.surface.length
    const tokenStart = word.tokenStart + i
    const posDetail = `接尾-${token.posDetail}`
    const ending = { ...token, posDetail, start, end, tokenStart, tokenEnd: tokenStart + 1 }
    const does = i > 0 ? (usesInLine(table, line, ending)?.here ?? '') : ''
    return { lemma: token.lemma, does, end: end - word.start }
  })
}

/** 食べない？ invites, and 見えない？ does not. */
const isAbility = (said: string) => /^(?:（.*?）)?[能会]/.test(said) || REACHES.test(said)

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
  const [here] = glosses
  if (!here || !table) return glosses
  const { form, said } = inItsForm(line, formed, here, table)
  if (said === here) return glosses
  // Of what 冷 is said stands behind the plain word, as do other words for the same.
  return [`${form}：${firstOf(said.replace(/^（.*?）/, ''))}`, ...glosses]
}

function inItsForm(
  line: AnalyzedLine,
  { word, entry, isAble }: Formed,
  here: string,
  table: GlossTable,
): { form: string; said: string } {
  const first = line.tokens[word.tokenStart]!
  const ahead = textOf(line.tokens.slice(0, word.tokenStart))
  const isQuality = isTagged(first, '形容詞')
  const endings = word.surface.slice(first.surface.length)
  const isByItself = / vi\b/.test(entry?.tags[0] ?? '')
  // まだ届かない is 还没送到.
  const isAwaited =
    /(?<!い)まだ[^、。]*$/.test(ahead) &&
    ((isByItself && COMES_ABOUT.test(firstOf(here))) || /还没/.test(line.chinese ?? ''))
  const isDone =
    !isQuality && (isAwaited || HAPPENED.test(endings)) && !/た[くが]|ほしく|欲しく/.test(endings)
  // The tokenizer takes the 行け of 行けない for a command, and the 出れ of 出れねえ for that of 出れば.
  const isTakenForOther = /^(?:命令ｅ|仮定形)$/.test(first.conj ?? '') && endings !== ''
  let said = (isAble || isTakenForOther) && !SAYS_VOICE.test(here) ? `能${here}` : here
  let isMade = word.lemma.endsWith('す') && MADE.test(here)
  let length = first.surface.length
  for (const { lemma, does: usually, end } of endingsOf(line, word, table).slice(1)) {
    const voice = lemma === 'られる' && !isMade ? voiceIn(line.chinese ?? '', said) : null
    const does = voice && /^[被能]/.test(usually) ? voice : usually
    const isForced = isMade && /^ら?れる$/.test(lemma)
    isMade = does === '让……'
    if (isForced) said = forced(said, line.chinese ?? '')
    // 就任される honors whoever takes office, and 反対される is 被反对.
    else if (
      does === '被' &&
      isByItself &&
      isTagged(first, '名詞-サ変接続') &&
      !BEFALLS.test(line.chinese ?? '被')
    )
      continue
    else if (/^(?:被|能|让……)$/.test(does))
      said = SAYS_VOICE.test(said.replace(NAMED_PLAINLY, '')) ? said : does + said
    else if (WAYS.test(does) || (does === '太' && isQuality)) {
      if (
        /^(?:[别不太]|希望)/.test(said) ||
        said.includes(does) ||
        /^(?:重新重|(?:不容易|难以)难)/.test(does + said)
      )
        break
      said = said.replace(/^(?:（.*?）)?/, `$&${does}`)
    } else if (does === '太') {
      if (!SAYS_TOO_MUCH.test(said))
        said = LASTS.test(said) ? `太${said}` : said.replace(ENDS, '$1过头')
    } else if (/(?:完|到一半)$/.test(does)) {
      if (!SAYS_DENIAL.test(said) && !said.includes('一半'))
        said = said.replace(ENDS, does.replace('……', '$1'))
    } else if (/^[不没别]/.test(does)) {
      const about = said.replace(NAMED, '')
      const translation = line.chinese ?? ''
      const meant = deniedIn(translation, about)
      // かわいくない。 may mean that it is, or 不可爱.
      const isOpen = meant === null || /[？?]$/.test(translation)
      // 飲み行かない is 去喝一杯？, and nothing is denied.
      const isLast = /^(?:の|かな?)?(?:[。？?]|$)/.test(textOf(line.tokens.slice(word.tokenEnd)))
      if (isLast && ASKS_PLAINLY.test(translation)) break
      if (does.endsWith('……') && !isAbility(said) && isOpen) break
      // 帰らなきゃ、終電なくなる is 得回去了, and what happens otherwise.
      if (MAY_OBLIGE.test(word.surface) && OBLIGES.test(translation) && isOpen) break
      const isOver = isDone && !isNeverDone(translation, about)
      const not = does === '不' && isOver ? '没' : does.replace('……', '')
      // 拿不到 in 丢（分）、拿不到 says nothing of 丢.
      const isDenied = SAYS_DENIAL.test(firstOf(about)) || /[ぁ-ん]/.test(about)
      // 会いたくない is 不想见, and 思いつかない 想不出来.
      const wished = /た[いく]/.test(endings) ? said.replace(/^((?:（.*?）)?)想/, '$1不想') : said
      if (!isDenied) said = meant ?? (wished === said ? denied(said, not, isByItself) : wished)
    }
    // Of 使われやすい 容易用 would say that it's easy to use.
    else if (
      !NEUTRAL.test(lemma) &&
      !does.startsWith('（') &&
      (LASTS.test(said) || !NOT_DONE.test(word.surface.slice(length)))
    )
      break
    length = end
  }
  // 被甩（人） would be somebody else.
  if (said.startsWith('被')) said = said.replace('（人）', '')
  return { form: word.surface.slice(0, length), said }
}
