import type { UiLang } from './langs'

/** Turns an interface text, which is always written in Simplified Chinese, into a language. */
export type Converter = (text: string) => string

/** Texts without a character of this range are the same in every language. */
export const HAN = /[\u3400-\u9fff]/

const MAX_KNOWN = 4000

/** What texts became. Every text on the screen is converted again each time it is drawn. */
export class KnownTexts<Result> {
  private readonly results = new Map<string, Result>()

  get(text: string): Result | undefined {
    return this.results.get(text)
  }

  keep(text: string, result: Result): Result {
    if (this.results.size >= MAX_KNOWN) this.results.clear()
    this.results.set(text, result)
    return result
  }
}

/**
 * Takes a language's converter, and one for Chinese explanations, which only Traditional Chinese
 * has: in every other language they stay as they are.
 */
type Register = (convert: Converter, convertContent?: Converter) => void

/**
 * Hands a language's converters to `register`, or nothing when it has none. On the phone that
 * happens before the function returns; the browser fetches the texts first.
 */
export type LoadConverter = (lang: UiLang, register: Register) => Promise<void>
