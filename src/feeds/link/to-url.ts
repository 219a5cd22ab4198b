import { hostOf } from '@/core/net/host-names'
import { isWebAddress } from '@/platform/opener/types'

/** A pasted text as a web address, or null when it is none. */
export function toUrl(text: string): string | null {
  const address = text.trim().replace(/^(feed|podcast|pcast):(\/\/)?/i, '')
  if (address === '' || /\s/.test(address)) return null
  const url = isWebAddress(address) ? address : `https://${address}`
  return hostOf(url)?.includes('.') ? url : null
}

/** The id of a show in the podcast directory, of the address of its page there. */
export function appleIdOf(url: string): string | null {
  const [, page = ''] = /^https?:\/\/(?:podcasts|itunes)\.apple\.com\/(.*)/is.exec(url) ?? []
  return [...page.matchAll(/\bid(\d+)/g)].at(-1)?.[1] ?? null
}

/** The country of the store to which such an address leads: some shows are in no other. */
export const appleStoreOf = (url: string): string | undefined =>
  /\.apple\.com\/([a-z]{2})\//i.exec(url)?.[1]?.toLowerCase()
