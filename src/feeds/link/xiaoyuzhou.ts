import type { DirectoryShow } from '@/core/db/directory-show'
import { isRecord } from '@/core/is-record'
import { hostOf, isOnHosts } from '@/core/net/host-names'
import { podcastPlatformOf } from './platforms'

// The pages of 小宇宙 name no feed. A show is found by its title in the podcast directory.

export type XiaoyuzhouTarget = { kind: 'podcast' | 'episode'; id: string }
export type XiaoyuzhouShow = { title: string; author: string }

/** The show or episode whose page on the platform's site this is. */
export function xiaoyuzhouTarget(url: string): XiaoyuzhouTarget | null {
  const host = hostOf(url)
  if (!host || !isOnHosts(host, ['xiaoyuzhoufm.com'])) return null
  const { protocol, pathname } = new URL(url)
  const [, kind, id] = /^\/(podcast|episode)\/([a-z\d]+)\/?$/i.exec(pathname) ?? []
  if (!/^https?:$/.test(protocol) || !id) return null
  return { kind: kind === 'podcast' ? kind : 'episode', id }
}

/** What a page says of its show; null for a page without one, such as that of a removed show. */
export function parseXiaoyuzhouPage(page: string): XiaoyuzhouShow | null {
  const { props } = fieldsOf(pageData(page))
  const { statusCode, podcast, episode } = fieldsOf(fieldsOf(props).pageProps)
  if (typeof statusCode === 'number' && statusCode >= 400) return null
  const { title, author } = fieldsOf(podcast ?? fieldsOf(episode).podcast)
  if (typeof title !== 'string' || title === '') return null
  return { title, author: typeof author === 'string' ? author : '' }
}

const fieldsOf = (value: unknown) => (isRecord(value) ? value : {})

function pageData(page: string): unknown {
  const script = /<script\s[^<>]*\bid=["']?__NEXT_DATA__\b[^<>]*>([\s\S]*?)<\/script>/i
  try {
    return JSON.parse(script.exec(page)?.[1] ?? '')
  } catch {
    return null
  }
}

/** The title without its brackets, which the directory's search takes for a part of the words. */
export function xiaoyuzhouSearchTerm({ title }: XiaoyuzhouShow): string {
  const words = title.replace(/[「」『』（）()【】[\]《》〈〉]/g, ' ').replace(/\s+/g, ' ')
  return words.trim() || title.trim()
}

const NOT_COMPARED =
  /[\s\-—–_·・、。，,．.！!？?：:；;'"“”‘’「」『』（）()【】[\]《》〈〉<>…~～/\\|]/g

/** A name as it is compared: without case, blanks and punctuation. */
export const normalizedShowName = (name: string): string =>
  name.toLowerCase().replace(NOT_COMPARED, '').replaceAll('関', '关')

/** The show of the directory that is this one. Without a like title none is. */
export function matchXiaoyuzhouShow(
  show: XiaoyuzhouShow,
  candidates: readonly DirectoryShow[],
): DirectoryShow | null {
  const author = normalizedShowName(show.author)
  let best: { score: number; show: DirectoryShow } | null = null
  for (const candidate of candidates) {
    const likeness = titleLikeness(show.title, candidate.title)
    if (likeness === 0) continue
    const isHostedThere = podcastPlatformOf(candidate.feedUrl)?.key === 'xiaoyuzhou'
    const isSameAuthor = author !== '' && normalizedShowName(candidate.author) === author
    const score = likeness + (isHostedThere ? 2 : 0) + (isSameAuthor ? 1 : 0)
    if (!best || score > best.score) best = { score, show: candidate }
  }
  return best?.show ?? null
}

/** 4 for the same title, 2 when one holds most of the other, else 0. */
function titleLikeness(a: string, b: string): number {
  const [short = '', long = ''] = [normalizedShowName(a), normalizedShowName(b)].sort(
    (a, b) => a.length - b.length,
  )
  if (short === '') return 0
  if (short === long) return 4
  return short.length >= 4 && short.length / long.length >= 0.6 && long.includes(short) ? 2 : 0
}
