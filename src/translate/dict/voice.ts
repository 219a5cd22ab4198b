import { firstOf } from './gloss-parts'

// 被, 能 and 让 before what a word says: 盗まれる is 被偷, 食べられる 能吃 and 食べさせる 让……吃.

/** What somebody is made to do, which 飲ます says by itself. 让（给） is giving. */
const MADE = /^(?:让(?!（)|使(?!用))(?:……|人)?/
/** What somebody is made to feel: 感心させられる is 令人佩服, and 待たされる 被迫等. */
const FELT =
  /^(?:佩服|钦佩|吃惊|惊|感动|感慨|感受|体会|痛感|思考|反省|失望|着急|焦急|烦|紧张|信服|认识到|想起|意识到|发觉|发现|明白|注意到)/
/** 逗笑 and 给……看 say that somebody is made to do it. */
const MAKES = /[让使令逗惹被]|叫……|^(?:（.*?）)?给/
/** お前に会わせられる人 is 能介绍给你的人. */
const ALLOWS = /^(?!.*(?:被|逼|[让叫要]我|令|使)).*(?:能|可以)/
/** 受欢迎 needs no 被, and （先を越される） explains all that stands there. */
export const SAYS_VOICE =
  /被|^有人|(?<!^给)……|让(?!（)|使(?!用)|(?<![接感忍享承])受(?!伤)|获[救批准]|挨|遭|中[枪弹]|惹|逗|令|据说|得到|上当|忙于|只剩|^能|^没(?!收)|^[^、]*(?:不|无法)|[ぁ-ん]/

/** 影響される is 受影响. */
const RECEIVED = /^(?:影响|喜爱|欢迎|关注|尊敬|信任)/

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

/** 被骂, 挨骂 and 受罚, but no 被子. */
const BEFALLS = /被(?![炉子褥套单窝])|挨|遭|受到?/
/** 能说, 不敢说 and 没办法说, but no 技能. */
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

/** 跟……说 is 说 where somebody is made to do it. */
export const made = (said: string): string =>
  MAKES.test(said) || /[ぁ-ん]/.test(said.replace(NAMED_PLAINLY, ''))
    ? said
    : `让……${said.replace(/^[跟对给]……/, '')}`

/** How れる and the like are meant, where the row of their ending leaves it open. */
export const voiceOf = (does: string, said: string, translation: string): string =>
  (/^[被能]/.test(does) && voiceIn(translation, said)) || does

/** Whether 被 is no more than polite: 就任される honors whoever takes office, and 反対される is 被反对. */
export const isHonoring = (translation: string | undefined): boolean =>
  !BEFALLS.test(translation ?? '被')

export const isMadeToDo = (chinese: string): boolean => MADE.test(chinese)

/** 行かされる is 被迫去, or 让我去; 食べさせられる may also be what one can let somebody do. */
export const madeByOthers = (said: string, ending: string, translation: string): string =>
  ending === 'られる' && ALLOWS.test(translation) ? `能${said}` : forced(said, translation)

/** 偷 is 被偷, and 影响 受影响. What says it already stays as it is. */
export function withVoice(said: string, voice: '被' | '能'): string {
  if (SAYS_VOICE.test(firstOf(said.replace(NAMED_PLAINLY, '')))) return said
  return (voice === '被' && RECEIVED.test(said) ? '受' : voice) + said
}
