import type { UiLang } from './langs'

/** Translates an interface text from Simplified Chinese, in which all of them are written. */
export type Converter = (text: string) => string

/** Matches Chinese characters. Texts without any are the same in every language. */
export const HAN = /[\u3400-\u9fff]/

const MAX_CACHED = 4000

/** A cache of converted texts, since every text is converted again at each render. */
export class TextCache<Result> {
  private readonly results = new Map<string, Result>()

  get(text: string): Result | undefined {
    return this.results.get(text)
  }

  add(text: string, result: Result): Result {
    if (this.results.size >= MAX_CACHED) this.results.clear()
    this.results.set(text, result)
    return result
  }
}

/**
 * Receives a language's converter for interface texts, and one for Chinese explanations. Only
 * Traditional Chinese has the second; other languages show explanations unchanged.
 */
type Register = (convert: Converter, convertContent?: Converter) => void

/**
 * Passes a language's converters to `register`, unless it needs none. Synchronous on phones;
 * browsers download the texts first.
 */
export type LoadConverter = (lang: UiLang, register: Register) => Promise<void>
