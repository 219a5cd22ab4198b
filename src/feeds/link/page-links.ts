import { fullAddress } from '../parse/web-address'

/** Returns the URLs of the feeds that a web page links to in its head, in order. */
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
