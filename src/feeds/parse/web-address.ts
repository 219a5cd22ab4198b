import { isWebAddress } from '@/platform/opener/types'

/** The address when it leads to the web; other schemes and relative paths are of no use here. */
export const webAddress = (address: string | undefined): string | undefined =>
  address !== undefined && isWebAddress(address) ? address : undefined

/** The same for one that may be written as a path from where the document, or a part of it, lies. */
export function fullAddress(written: string | undefined, base = ''): string | undefined {
  // Some software encodes it twice, and no server knows a parameter called "amp;token".
  const address = written?.replaceAll('&amp;', '&')
  const isWhole = webAddress(address) !== undefined
  if (isWhole || !address || /[\s#]/.test(address)) return webAddress(address)
  // Some feeds write their site as people say it.
  const from = /^www\./i.test(address) ? `https://${address}` : address
  return URL.canParse(from, base) ? webAddress(new URL(from, base).href) : undefined
}
