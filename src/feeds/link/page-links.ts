import { fullAddress } from '../parse/web-address'

/** The feeds that a web page names as its own, in its order. */
export function feedLinksInPage(page: string, baseUrl: string): string[] {
  const links = new Set<string>()
  for (const [tag] of page.matchAll(/<link\s[^<>]*>/gi)) {
    const isFeed =
      /\srel\s*=\s*["']?alternate/i.test(tag) &&
      /\stype\s*=\s*["']?application\/(rss|atom)\+xml/i.test(tag)
    const [, , quoted, bare] = /\shref\s*=\s*(?:(["'])(.*?)\1|([^\s"'>]+))/is.exec(tag) ?? []
    const url = isFeed && fullAddress(quoted ?? bare, baseUrl)
    if (url) links.add(url)
  }
  return [...links]
}
