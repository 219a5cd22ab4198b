import type { Token } from '../tokens'
import { isNumber } from './numbers'
import { changeEach } from './rule'

// Units are mostly written in Latin letters, of which the dictionary only knows some in full width.

const READINGS = new Map(
  [
    '% ぱーせんと, ° ど, °C ど, °F ど, cm せんち, mm みり, km きろ, m めーとる, kg きろ, g ぐらむ, mg みりぐらむ',
    'ml みりりっとる, mL みりりっとる, cc しーしー, l りっとる, L りっとる, dl でしりっとる, dL でしりっとる',
    't とん, ha へくたーる, m2 へいほうめーとる, km2 へいほうきろめーとる, m3 りっぽうめーとる',
    'KB きろばいと, MB めがばいと, GB ぎがばいと, TB てらばいと, kcal きろかろりー, cal かろりー',
    'W わっと, kW きろわっと, V ぼると, Hz へるつ, kHz きろへるつ, MHz めがへるつ, GHz ぎがへるつ',
  ]
    .join(', ')
    .split(', ')
    .map(row => row.split(' ') as [unit: string, reading: string]),
)

/**
 * Reads units after a number: 170cm is ひゃくななじゅうせんち. But the L of a 3L shirt isn't litres, and the W
 * of 5W1H isn't watts.
 */
export const units = changeEach(({ surface }, i, tokens: readonly Token[]) => {
  const prev = tokens[i - 1]
  const next = tokens[i + 1]
  const reading = READINGS.get(surface.normalize('NFKC'))
  const isCounted = isNumber(prev) || /^[何数]$/.test(prev?.surface ?? '')
  if (!reading || !isCounted || isNumber(next) || next?.surface === 'サイズ') return null
  return { pos: '名詞', posDetail: '名詞-接尾-助数詞', reading }
})
