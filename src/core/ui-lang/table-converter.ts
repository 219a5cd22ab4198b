import { escapeRegExp } from '@/core/escape-reg-exp'
import type { PluralText, UiStringTable } from '@/strings/types'
import { type Converter, HAN, TextCache } from './converter'
import { pluralCategory } from './plural-category'

type Value = string | PluralText

/** A key with slots, compiled to a regular expression for the whole text. */
type Pattern = {
  re: RegExp
  /** Names of the slots, in order. */
  names: string[]
  /** The longest literal part, for a quick check before running the expression. */
  anchor: string
  literalLength: number
  value: Value
}

const SLOT = /\{([ns]\d*)\}/g
/** Slots in translations. {n月} writes a month's number as its short name: Mar 9. */
const FILLED = /\{([ns]\d*)(月?)\}/g
const NUMBER = '([+\\-−]?\\d+(?:\\.\\d+)?)'
const TEXT = '([\\s\\S]+?)'

/** Longer texts are prose, and are translated only by an exact key. */
const MAX_COMPOSED = 400

/**
 * Where a text can be split, and how the translated parts are joined in Japanese and in other
 * languages.
 */
const MIDDLE_DOT = { separator: ' · ', japanese: '・', other: ' · ' }
const SEPARATORS = [
  { separator: '\n', japanese: '\n', other: '\n' },
  { separator: '→', japanese: ' → ', other: ' → ' },
  MIDDLE_DOT,
  { separator: '；', japanese: '；', other: '; ' },
  { separator: '、', japanese: '、', other: ', ' },
  { separator: '，', japanese: '、', other: ', ' },
  { separator: '：', japanese: '：', other: ': ' },
  { separator: ' / ', japanese: ' / ', other: ' / ' },
]

/**
 * Creates the converter for any language with string tables, not only English. If several tables
 * have a key, the first one wins. `lang` selects the plural rules. Texts without a translation are
 * returned unchanged.
 */
export function createEnConverter(tables: readonly UiStringTable[], lang = 'en'): Converter {
  const rows = new Map<string, Value>()
  for (const table of tables) {
    for (const [key, value] of Object.entries(table)) if (!rows.has(key)) rows.set(key, value)
  }
  const patterns = [...rows]
    .flatMap(([key, value]) => compilePattern(key, value) ?? [])
    .sort((a, b) => b.literalLength - a.literalLength)
  const joinerOf = /^ja/i.test(lang) ? 'japanese' : 'other'
  const cache = new TextCache<string | null>()

  function lookup(text: string): string | null {
    if (!HAN.test(text)) return text
    const cached = cache.get(text)
    if (cached !== undefined) return cached
    const trimmed = text.trim()
    const result = translate(trimmed)
    return cache.add(text, result === null ? null : text.replace(trimmed, () => result))
  }

  function translate(text: string): string | null {
    const value = rows.get(text)
    if (value !== undefined) return typeof value === 'string' ? value : value.other
    if (text.length > MAX_COMPOSED) return null
    if (!text.includes(MIDDLE_DOT.separator))
      return matchPattern(text) ?? matchSegments(text, SEPARATORS)
    // A slot must not match across " · ", or it would include the following parts.
    const isOneLabel = (capture: string) => !/(?:^| )·(?: |$)/.test(capture)
    return (
      matchPattern(text, isOneLabel) ??
      matchSegments(text, [MIDDLE_DOT]) ??
      matchPattern(text) ??
      matchSegments(text, SEPARATORS) ??
      aroundNames(text)
    )
  }

  function matchPattern(text: string, accepts = (_capture: string) => true): string | null {
    for (const { re, names, anchor, value } of patterns) {
      if (!text.includes(anchor)) continue
      const captures = re.exec(text)?.slice(1)
      if (!captures?.every(accepts) || captures.some(crossesBracket)) continue
      const captureOf = (isWanted: (name: string) => boolean) => captures[names.findIndex(isWanted)]
      const count = captureOf(name => name.startsWith('n'))
      const template = typeof value === 'string' ? value : pickPlural(value, count, lang)
      return template.replace(FILLED, (slot, wanted: string, month: string) => {
        const capture = captureOf(name => name === wanted)
        if (capture === undefined) return slot
        if (month) return (lookup(capture + month) ?? capture).slice(0, 3)
        return wanted.startsWith('s') ? (lookup(capture) ?? capture) : capture
      })
    }
    return null
  }

  function matchSegments(text: string, separators: typeof SEPARATORS): string | null {
    for (const { separator, [joinerOf]: joiner } of separators) {
      const parts = text.split(separator)
      if (parts.length === 1) continue
      const joined = joinParts(parts, joiner)
      if (joined !== null) return joined
      if (separator !== '：') continue
      const [first = '', ...rest] = parts
      const halves = joinParts([first, rest.join(separator)], joiner)
      if (halves !== null) return halves
    }
    return null
  }

  /** Translates the parts of a label around names, which stay as they are: 坂の町 · 3 句. */
  function aroundNames(text: string): string | null {
    const parts = text.split(MIDDLE_DOT.separator)
    const converted = parts.map(part => lookup(part) ?? part)
    return converted.join() === parts.join() ? null : converted.join(MIDDLE_DOT[joinerOf])
  }

  function joinParts(parts: string[], joiner: string): string | null {
    const trimmed = parts.map(part => part.trim())
    if (trimmed.every(part => part === '')) return null
    const converted = trimmed.map(lookup)
    if (converted.includes(null)) return null
    const joined = converted.join(joiner)
    return trimmed.at(-1) === '' ? joined.trimEnd() : joined
  }

  return text => lookup(text) ?? text
}

function compilePattern(key: string, value: Value): Pattern | null {
  // `split` with a capture group puts literal text at even indexes and slot names at odd ones.
  const pieces = key.split(SLOT)
  const literals = pieces.filter((_, i) => i % 2 === 0)
  const literalLength = literals.join('').length
  // A key that is only slots would match any text, and recurse for ever.
  if (pieces.length === 1 || literalLength === 0) return null
  const source = pieces.map((piece, i) => {
    if (i % 2 === 0) return escapeRegExp(piece)
    return piece.startsWith('n') ? NUMBER : TEXT
  })
  return {
    re: new RegExp(`^${source.join('')}$`),
    names: pieces.filter((_, i) => i % 2 === 1),
    anchor: literals.reduce((longest, piece) => (piece.length > longest.length ? piece : longest)),
    literalLength,
    value,
  }
}

/** Whether the text closes a bracket that was opened before it. */
function crossesBracket(text: string): boolean {
  let open = 0
  for (const char of text) {
    if (char === '（') open++
    if (char === '）' && --open < 0) return true
  }
  return false
}

function pickPlural(forms: PluralText, count: string | undefined, lang: string): string {
  if (count === undefined) return forms.other
  return forms[pluralCategory(lang, Number(count.replace('−', '-')))] ?? forms.other
}
