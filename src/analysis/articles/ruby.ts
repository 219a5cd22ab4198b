import { decodeHTML } from 'entities'
import { withReading } from '@/analysis/articles/inline-readings'

/** Words are short: an element that somebody forgot to close is none. */
const RUBY = /<ruby(?:\s[^<>]*)?>(.{0,300}?)<\/ruby\s*>/gis
const BESIDE = /<rp(?:\s[^<>]*)?>.*?(?:<\/rp\s*>|(?=<|$))/gis
const READING = /<rt(?:\s[^<>]*)?>/i
/** The end tag can be left out. */
const READING_END = /<\/rt\s*>|(?=<(?:rb|rtc)\b)/i

const withoutTags = (html: string) => html.replace(/<[^<>]*>/g, '')

/** Puts the readings of an HTML text into it, as `splitReadings` wants them. */
export const keepRuby = (html: string): string =>
  html.replace(RUBY, (_, ruby: string) => {
    const [word = '', ...rest] = ruby.replace(BESIDE, '').split(READING)
    const words = [{ word: withoutTags(word).trim(), reading: '' }]
    for (const part of rest) {
      const [reading = '', next = ''] = part.split(READING_END)
      // Of <rb>東<rb>京<rt>とう<rt>きょう each reading has its own character, but nothing between.
      words.at(-1)!.reading += decodeHTML(withoutTags(reading)).trim()
      const following = withoutTags(next).trim()
      if (following) words.push({ word: following, reading: '' })
    }
    return words.map(({ word, reading }) => withReading(word, reading)).join('')
  })
