/** Radicals, each before the character that it is, as far as Unicode itself doesn't say it. */
const RADICALS =
  '⺠民⻁虎⻄西⻑長⻘青⻝食⻤鬼⻨麦⻩黄⻫斉⻭歯⻯竜⻲亀⻅见⻋车⻓长⻔门⻚页⻛风⻜飞⻢马⻥鱼⻦鸟⻬齐⻮齿⻰龙'

function characterOf(radical: string): string {
  const at = RADICALS.indexOf(radical)
  return at < 0 ? radical.normalize('NFKC') : RADICALS.charAt(at + 1)
}

/**
 * The text in the characters that dictionaries know. What was copied from a PDF file can have the
 * radical ⼈ for 人, and what was written on a Mac が in two parts. Captions made for television have
 * ﾃﾚﾋﾞ, and an invisible sign behind a character can say how it is to be drawn.
 */
export const usualCharacters = (text: string): string =>
  text
    .normalize('NFC')
    .replace(/[\u2E80-\u2FD5]/g, characterOf)
    .replace(/[ｦ-ﾝ][ｦ-ﾟ]*/g, katakana => katakana.normalize('NFKC'))
    .replace(/[\u{E0100}-\u{E01EF}]/gu, '')
