import type { Token } from '@/analysis/tokens'

const POLITE = /^(?:です|ます|でしょう)$/
const POLITE_PAST = /^(?:まし|でし)$/
const GOES_ON = /^(?:助詞|助動詞|記号|名詞-(?:接尾|非自立)|動詞-(?:接尾|非自立))/

/** Where sentences end in speech that is written without 。: 苦手ですね|私は全然できないんですよ. */
export function unmarkedEnds(tokens: readonly Token[]): number[] {
  const ends: number[] = []
  let at = 0
  tokens.forEach(({ surface, posDetail }, i) => {
    at += surface.length
    const [before, next] = [tokens[i - 1]?.surface ?? '', tokens[i + 1]]
    const isEnd =
      posDetail === '助詞-終助詞' ||
      (POLITE.test(surface) && posDetail === '助動詞') ||
      (POLITE.test(before) && surface === 'か') ||
      (POLITE_PAST.test(before) && surface === 'た')
    if (isEnd && next && !GOES_ON.test(next.posDetail)) ends.push(at)
  })
  return ends
}
