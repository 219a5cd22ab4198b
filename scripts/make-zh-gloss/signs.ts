import { readFileSync } from 'node:fs'
import { Converter } from 'opencc-js'
import { readDictionary } from '../../src/analysis/tokenizer/dictionary'
import { hasKanji } from '../../src/analysis/tokens'

/** Two lists in the same order: characters, and how Chinese writes them. */
type Signs = [from: string, to: string]

const toSigns = (signs: readonly string[], convert: (sign: string) => string): Signs => {
  const changed = signs
    .map(sign => [sign, convert(sign)] as const)
    .filter(([sign, other]) => other !== sign && other.length === 1)
  return [changed.map(([sign]) => sign).join(''), changed.map(([, other]) => other).join('')]
}

// The converter leaves some characters as they are, such as 戸, or only knows an old form.
const OLD = '倂竝敍愼擧槪澁甁硏緖飜萠衞襃郞鄕鑛鬭餠晄戸姫呉値呑渕讃舎冨倶騨舩埜邨'
const NEW = '并并叙慎举概涩瓶研绪翻萌卫褒郎乡矿斗饼晃户姬吴值吞渊赞舍富俱驒船野村'

/** Returns Japanese characters with their Chinese form: 辺 and 边. */
export function japaneseSigns(): Signs {
  const path = new URL('../../assets/dict/ipadic.dat', import.meta.url)
  const known = [...new Set(readDictionary(readFileSync(path)).nodeChar)]
  const toChinese = Converter({ from: 'jp', to: 'cn' })
  return toSigns(known.map(code => String.fromCharCode(code)).filter(hasKanji), sign => {
    const chinese = toChinese(sign)
    return NEW[OLD.indexOf(chinese)] ?? chinese
  })
}

/** Returns traditional characters with their simplified form: 邊 and 边. */
export function traditionalSigns(): Signs {
  const all = Array.from({ length: 0x9fff - 0x4e00 }, (_, i) => String.fromCharCode(0x4e00 + i))
  // 著名 is written like this everywhere, and 乾 is also a name.
  return toSigns(
    all.filter(sign => !'著乾'.includes(sign)),
    Converter({ from: 'tw', to: 'cn' }),
  )
}
