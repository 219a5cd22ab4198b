import { isSpaceBlock } from './caption-layout'
import type { RubyToken } from './tokens'

const OPENING = /^[¿¡「『（(“‘«【〈《[]+$/
const CLOSING = /^[、。，．,.!?！？…‥：:；;」』）)\]】〉》~〜―\-।]+$/

export const textOf = ({ runs }: Pick<RubyToken, 'runs'>): string =>
  runs.map(run => run.text).join('')

const CURRENCY = '¥￥$＄€£₩฿₹₽'
const AMOUNT_GOES_ON = [
  { before: new RegExp(String.raw`(\d[.,:/]?|[${CURRENCY}])$`), after: /^\d/ },
  { before: /\d$/, after: new RegExp(`^[%％‰°℃${CURRENCY}]`) },
]

type Token = Pick<RubyToken, 'runs' | 'kanji'>
export type GluedToken<T extends Token> = { token: T; index: number }

/** The words with the marks that no line may part them from. Blanks between them are left out. */
export function glued<T extends Token>(tokens: readonly T[]): GluedToken<T>[][] {
  const units: GluedToken<T>[][] = []
  let opening: GluedToken<T>[] = []
  let before = ''
  for (const [index, token] of tokens.entries()) {
    const mark = token.kanji ? '' : textOf(token)
    const isAmount = AMOUNT_GOES_ON.some(to => to.before.test(before) && to.after.test(mark))
    before = token.kanji ? '' : before + mark
    if (isSpaceBlock(mark)) continue
    const last = units.at(-1)
    if (OPENING.test(mark)) {
      opening.push({ token, index })
    } else if ((isAmount || CLOSING.test(mark)) && last && opening.length === 0) {
      last.push({ token, index })
    } else {
      units.push([...opening, { token, index }])
      opening = []
    }
  }
  if (opening.length > 0) units.push(opening)
  return units
}
