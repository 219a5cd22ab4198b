import { toHant } from '../../../src/core/ui-lang/to-hant'
import { readWorldFile } from '../file'
import { directory, record } from '../podcast-directory'
import { translator } from '../translator'
import type { Answer, Corner } from '../world'
import { SHOWS, shows } from './shows'

/** By the Japanese without its spaces, which the app keeps in some places only. */
const read = (name: string): Record<string, string | undefined> =>
  JSON.parse(readWorldFile(`../demo/${name}.json`).toString())

const chinese = read('chinese')
const english = read('english')

const listed = SHOWS.map(({ name, title, author, genre }, i) => ({
  ...record(i + 1, title, author, `shows.example/${name}.xml`),
  artworkUrl600: `https://shows.example/${name}.png`,
  primaryGenreName: genre,
  trackCount: 1,
}))

export function translate(line: string, lang: string | null): string | undefined {
  const text = line.replace(/\s/g, '')
  const inChinese = chinese[text]
  switch (lang) {
    case 'zh-CN':
      return inChinese
    case 'zh-TW':
      return inChinese && toHant(inChinese)
    case 'en':
      return english[text]
  }
}

const found = directory(
  listed.map(({ collectionId }) => collectionId),
  () => listed,
)

/** Whoever looks for another show isn't told that there is none. */
const search: Answer = (request, response, url) => {
  const term = url.searchParams.get('term') ?? ''
  if (SHOWS.some(({ title }) => title.includes(term)))
    found['itunes.apple.com/search']!(request, response, url)
  else response.destroy()
}

/** All that the app finds without internet. */
export const demo: Corner = {
  ...shows,
  ...found,
  'itunes.apple.com/search': search,
  ...translator(translate),
}

/** Finds no other host, also where there is internet. */
export const noInternet = async (hostname: string) => {
  throw Object.assign(new Error(`${hostname} is not in the demo`), { code: 'ENETUNREACH' })
}
