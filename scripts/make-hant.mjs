// Makes the data for converting Simplified Chinese into the Traditional Chinese of Taiwan, from the
// tables of opencc-js: node scripts/make-hant.mjs
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { Converter } from 'opencc-js/cn2t'
import knownPhrases from 'opencc-js/dict/STPhrases'
import { root } from './steps/run.mjs'

const convert = Converter({ from: 'cn', to: 'tw' })
// The official 臺 looks heavy on a screen, and apps in Taiwan write 台.
const toTaiwan = text => convert(text).replaceAll('臺', '台')

const chars = new Map()
for (let code = 0x3400; code <= 0x9fff; code++) {
  const char = String.fromCharCode(code)
  const form = toTaiwan(char)
  // The app's fonts lack the forms outside the Basic Multilingual Plane.
  if (form !== char && form.length === 1) chars.set(char, form)
}
const usualForm = char => chars.get(char) ?? char

const phrases = new Map()

/** Converts a text with the phrases kept so far, the longest match first. */
function withPhrases(text) {
  let result = ''
  for (let at = 0; at < text.length; ) {
    let length = text.length - at
    while (length > 1 && !phrases.has(text.slice(at, at + length))) length--
    const word = text.slice(at, at + length)
    result += phrases.get(word) ?? usualForm(word)
    at += length
  }
  return result
}

const candidates = knownPhrases
  .split('|')
  .map(pair => pair.split(' ')[0])
  .sort((a, b) => a.length - b.length)

/** Keeps only the phrases that characters and shorter phrases would get wrong. */
function keepPhrases() {
  for (const phrase of candidates) {
    const form = toTaiwan(phrase)
    if (form.length === phrase.length && withPhrases(phrase) !== form) phrases.set(phrase, form)
  }
}
keepPhrases()

// 想念 converts like its characters, but without it, 念的 would be found in 想念的.
const firstChars = new Set()
for (const [[first], [form]] of phrases) if (form !== usualForm(first)) firstChars.add(first)
for (const word of candidates) {
  if (word.length === 2 && firstChars.has(word[1])) phrases.set(word, toTaiwan(word))
}
keepPhrases()

// A line such as "发髮 头发 理发" lists the phrases in which 发 becomes 髮. The phrases of the first line
// convert like their characters, and are listed because a shorter phrase in them would not.
const groups = new Map([['', []]])
for (const [phrase, form] of phrases) {
  const pairs = new Set([...phrase].map((char, i) => char + form[i]))
  // A few classical words, such as 复复, have one character in two forms.
  if (pairs.size > new Set(phrase).size) continue
  const special = new Set([...pairs].filter(([char, to]) => usualForm(char) !== to))
  for (const pair of special.size ? special : ['']) {
    groups.set(pair, [...(groups.get(pair) ?? []), phrase])
  }
}

const source = join(root, 'node_modules/opencc-js')
const target = join(root, 'src/core/ui-lang/generated')
const { version } = JSON.parse(readFileSync(join(source, 'package.json'), 'utf8'))
const lines = [...groups].map(([pair, phrases]) => [pair, ...phrases].join(' '))
writeFileSync(
  join(target, 'hant.ts'),
  `// Made by scripts/make-hant.mjs from opencc-js ${version}, whose data is under the Apache License.
export const CHARS =
  '${[...chars].flat().join('')}'
export const PHRASES = \`${lines.join('\n')}\`
`,
)
copyFileSync(join(source, 'LICENSES/Apache-2.0.txt'), join(target, 'LICENSE.txt'))
console.log(`${chars.size} characters, ${new Set([...groups.values()].flat()).size} phrases`)
