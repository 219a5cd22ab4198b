import { linkInText } from '@/feeds/link/link-in-text'
import { replaceTo } from '@/nav/navigate-ops'

// The field that takes words to search for takes links too, which lead to what can be subscribed.

/** False for all else than a link. */
export function openLinkIn(text: string): boolean {
  const link = linkInText(text)
  if (link === null) return false
  replaceTo('H50', { link })
  return true
}

/** Opens a link that came into the field at once, and not one that is being typed. */
export function openPastedLink(before: string, text: string): boolean {
  let same = 0
  while (same < before.length && before[same] === text[same]) same++
  const added = text.slice(same)
  // What a keyboard puts in at once is a word or its ending, such as ".com".
  const isPasted = /.\..|^@./s.test(added)
  return isPasted && (openLinkIn(text) || openLinkIn(added))
}
