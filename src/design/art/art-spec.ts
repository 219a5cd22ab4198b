import type { IconName } from '../icons/Icon'
import type { ArtName } from './Art'

/** A character in place of a picture. */
export type Letter = { char: string; bg: string; fg: string }

/** What a title begins with, without the brackets that many stand in. */
export const firstLetter = (title: string): string =>
  (/[\p{L}\p{N}]/u.exec(title) ?? /\S/u.exec(title))?.[0] ?? '?'

/** What a source, a show or a row knows about its picture. */
export type ArtSource =
  | { art: ArtName }
  | { uri: string }
  | { folder: true }
  /** Round is the tile of a channel, square that of a site. */
  | (Letter & { shape: string })

/** What `SourceArt` draws. */
export type ArtSpec = { size: number; radius?: number } & (
  | {
      kind: 'cover' | 'thumb'
      art: ArtName | { uri: string }
      /** A cover is square. */
      h?: number
      /** Shown when a remote picture can't be had. */
      fallback?: Letter
    }
  | ({ kind: 'site' | 'avatar' } & Letter)
  | { kind: 'folder' }
  | { kind: 'missing'; icon?: IconName }
)

export function artOf(source: ArtSource, size: number, h?: number, fallback?: Letter): ArtSpec {
  if ('folder' in source) return { kind: 'folder', size }
  if ('char' in source) {
    const { char, bg, fg, shape } = source
    return { kind: shape === 'circle' ? 'avatar' : 'site', char, bg, fg, size }
  }
  const kind = h === undefined || h === size ? 'cover' : 'thumb'
  if ('art' in source) return { kind, art: source.art, size, h }
  return { kind, art: { uri: source.uri }, size, h, fallback }
}

/** Pages and phones refuse pictures that come over plain http. */
export const secureUri = (uri: string): string => uri.replace(/^http:\/\//i, 'https://')
