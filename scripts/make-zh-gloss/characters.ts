import { readFileSync } from 'node:fs'
import { Converter } from 'opencc-js'
import { readDictionary } from '../../src/analysis/tokenizer/dictionary'
import { hasKanji } from '../../src/analysis/tokens'

/** Two lists in the same order: characters, and how Chinese writes them. */
type CharacterPairs = [from: string, to: string]

const toPairs = (chars: readonly string[], convert: (char: string) => string): CharacterPairs => {
  const changed = chars
    .map(char => [char, convert(char)] as const)
    .filter(([char, other]) => other !== char && other.length === 1)
  return [changed.map(([char]) => char).join(''), changed.map(([, other]) => other).join('')]
}

// The converter leaves some characters as they are, such as 戸, or only knows an old form.
const OLD = '倂竝敍愼擧槪澁甁硏緖飜萠衞襃郞鄕鑛鬭餠晄戸姫呉値呑渕讃舎冨倶騨舩埜邨'
const NEW = '并并叙慎举概涩瓶研绪翻萌卫褒郎乡矿斗饼晃户姬吴值吞渊赞舍富俱驒船野村'

/** Returns Japanese characters with their Chinese form: 辺 and 边. */
export function japaneseCharacters(): CharacterPairs {
  const path = new URL('../../assets/dict/ipadic.dat', import.meta.url)
  const known = [...new Set(readDictionary(readFileSync(path)).nodeChar)]
  const toChinese = Converter({ from: 'jp', to: 'cn' })
  return toPairs(known.map(code => String.fromCharCode(code)).filter(hasKanji), char => {
    const chinese = toChinese(char)
    return NEW[OLD.indexOf(chinese)] ?? chinese
  })
}

/** Returns traditional characters with their simplified form: 邊 and 边. */
export function traditionalCharacters(): CharacterPairs {
  const all = Array.from({ length: 0x9fff - 0x4e00 }, (_, i) => String.fromCharCode(0x4e00 + i))
  // 著名 is written like this everywhere, and 乾 is also a name.
  return toPairs(
    all.filter(char => !'著乾'.includes(char)),
    Converter({ from: 'tw', to: 'cn' }),
  )
}
