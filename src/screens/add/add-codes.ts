import type { LinkPreview } from '@/feeds/link/preview'
import type { ScreenCode } from '@/nav/codes'

type ResultKind = LinkPreview['kind']

/** The page has a code for each thing that a link can lead to. */
export type ResultCode = 'H50a' | 'H50b' | 'H50c' | 'H50d' | 'H50e' | 'H50f' | 'H50g'
export type AddCode = 'H50' | 'H50h' | ResultCode

const CODES: Record<ResultKind, ResultCode> = {
  podcast: 'H50a',
  youtube: 'H50b',
  site: 'H50c',
  noFeed: 'H50d',
  otherLang: 'H50e',
  already: 'H50f',
  broken: 'H50g',
}

/** What addresses of designed screens call the results. */
const RESULTS: Record<string, ResultCode> = {
  found: 'H50a',
  youtube: 'H50b',
  site: 'H50c',
  nofeed: 'H50d',
  lang: 'H50e',
  already: 'H50f',
  broken: 'H50g',
}

export const codeOfKind = (kind: ResultKind): ResultCode => CODES[kind]

export const kindOfCode = (code: AddCode): ResultKind | null =>
  (Object.keys(CODES) as ResultKind[]).find(kind => CODES[kind] === code) ?? null

export const isAddCode = (code: ScreenCode): code is AddCode =>
  code === 'H50' || code === 'H50h' || Object.values(CODES).some(result => result === code)

const own = <T>(table: Record<string, T>, name: string | undefined): T | undefined =>
  name !== undefined && Object.hasOwn(table, name) ? table[name] : undefined

type Params = { overlay?: string; kind?: string; result?: string }

/** What a designed page shows first. */
export const startCode = ({ overlay, kind, result }: Params): AddCode =>
  overlay === 'filter' ? 'H50h' : (own(CODES, kind) ?? own(RESULTS, result) ?? 'H50')
