import type { DbItem, DbSource } from '@/core/db/schema'
import { type ArtSpec, artOf, firstLetter, type Letter } from '@/design/art/art-spec'
import { opener } from '@/platform/opener'
import { isWebAddress } from '@/platform/opener/types'

// How lists, cards and the player show an item of the library.

/** A show that is only recommended has as much. */
type PicturedSource = Pick<DbSource, 'title' | 'kind' | 'imageUrl'>

/** Stands for a source that has no picture. */
export function charOf({ title, kind }: Pick<DbSource, 'title' | 'kind'>): Letter {
  const char = firstLetter(title)
  return kind === 'youtube'
    ? { char, bg: '#5A4A6E', fg: '#F1E9F7' }
    : { char, bg: '#3F4B43', fg: '#E8EEE6' }
}

export function liveArtOf(
  item: Pick<DbItem, 'imageUrl'> | null,
  source: PicturedSource | null,
  size: number,
): ArtSpec {
  const uri = item?.imageUrl || source?.imageUrl
  const letter = source ? charOf(source) : undefined
  if (uri) return artOf({ uri }, size, undefined, letter)
  if (!letter || source?.kind === 'podcast') return { kind: 'missing', size }
  return artOf({ ...letter, shape: source?.kind === 'youtube' ? 'circle' : 'square' }, size)
}

/** The title with the episode's number, unless it begins with it already. */
export function liveTitle({ title, episode }: Pick<DbItem, 'title' | 'episode'>): string {
  const number = `#${episode}`
  if (episode === null || title.startsWith(number)) return title
  // Opening brackets bring their own space along.
  return /^[「『（【〈《]/.test(title) ? number + title : `${number} ${title}`
}

export const LIVE_KIND_ICON = { episode: 'headphones', article: 'article', video: 'video' } as const

/** Opens the item's page outside the app. False when there is none or it didn't open. */
export async function openVideo({ link }: Pick<DbItem, 'link'>): Promise<boolean> {
  return link !== null && isWebAddress(link) && opener.open(link)
}
