const ENDINGS = new Map(
  Array.from('うくぐすつぬぶむる', (ending, i) => [ending, 'えけげせてねべめれ'[i]!]),
)

/** Returns the potential form of a godan verb, 読める for 読む. Null for others, by JMdict's codes. */
export function potentialOf(verb: string, codes: readonly string[]): string | null {
  const vowel = ENDINGS.get(verb.at(-1)!)
  return vowel && codes.some(code => code.startsWith('v5'))
    ? `${verb.slice(0, -1)}${vowel}る`
    : null
}
