import { deflateSync, inflateSync } from 'fflate'
import { StorageError } from '@/platform/storage-errors'
import { joinBytes } from '../join-bytes'

// A library is mostly long texts that nobody reads at the moment. So most pages of a database are
// in memory as they are stored: packed, a few neighbours together.

/**
 * Each read unpacks so many; more of them would pack a little better. It can't change: libraries
 * are stored so.
 */
export const PACK_PAGES = 4

type Pack = Uint8Array

/** The packs that were read last, with what is in them. SQLite itself keeps more. */
const lastRead = new Map<Pack, Uint8Array>()
const MAX_LAST_READ = 16

export function unpack(pack: Pack, pageSize?: number): Uint8Array {
  const bytes = lastRead.get(pack) ?? inflate(pack, pageSize)
  lastRead.delete(pack)
  lastRead.set(pack, bytes)
  if (lastRead.size > MAX_LAST_READ) lastRead.delete(lastRead.keys().next().value!)
  return bytes
}

/** Whose size is known are unpacked a fifth faster. */
function inflate(pack: Pack, pageSize?: number): Uint8Array {
  try {
    return inflateSync(pack, pageSize ? { out: new Uint8Array(PACK_PAGES * pageSize) } : undefined)
  } catch (error) {
    throw new StorageError('damaged', error)
  }
}

/** Its bytes never change: whoever writes a page puts a new one in its place. */
export class Page {
  #content: Uint8Array | { pack: Pack; place: number }

  /** Of a pack, the page is the one at `place`, from 0. */
  constructor(
    readonly size: number,
    content: Uint8Array | Pack,
    place?: number,
  ) {
    this.#content = place === undefined ? content : { pack: content, place }
  }

  get bytes(): Uint8Array {
    const content = this.#content
    if (content instanceof Uint8Array) return content
    const start = content.place * this.size
    return unpack(content.pack, this.size).subarray(start, start + this.size)
  }

  get pack(): Pack | null {
    return this.#content instanceof Uint8Array ? null : this.#content.pack
  }

  moveInto(pack: Pack, place: number) {
    this.#content = { pack, place }
  }
}

/** Packs neighbouring pages, unless they are together already. */
export function packTogether(pages: readonly Page[]): Pack {
  const known = pages[0]!.pack
  if (known && pages.every(({ pack }) => pack === known)) return known
  const pack = deflateSync(joinBytes(pages.map(({ bytes }) => bytes)))
  pages.forEach((page, place) => {
    page.moveInto(pack, place)
  })
  return pack
}
