import { PINYIN } from './generated/pinyin'

let readings: Map<string, string[]> | undefined

/** Returns the readings of a character, without tones and with v for ü. Null if it is unknown. */
export function pinyinOf(char: string): readonly string[] | null {
  readings ??= readTable()
  return readings.get(char) ?? null
}

function readTable(): Map<string, string[]> {
  const found = new Map<string, string[]>()
  for (const [, syllable, chars] of PINYIN.matchAll(/^([a-z]+)(.+)$/gm)) {
    for (const char of chars!) {
      const known = found.get(char)
      if (known) known.push(syllable!)
      else found.set(char, [syllable!])
    }
  }
  return found
}
