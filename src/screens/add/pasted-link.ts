import { sceneNow } from '@/core/state/frozen'
import { addressOf } from '@/feeds/link/resolve-link'
import { replaceTo } from '@/nav/navigate-ops'

/**
 * For the field that takes words to search for, too: a link that is pasted into it leads to what
 * can be subscribed there. False for all else, as for an address that is still being typed.
 */
export function openPastedLink(before: string, text: string): boolean {
  const link = text.trim()
  const isPasted = link.length - before.length > 1
  const isLink = /^(https?:\/\/|feed:|podcast:|pcast:|@)/i.test(link) && addressOf(link) !== null
  if (!isPasted || !isLink || sceneNow()) return false
  replaceTo('H50', { link })
  return true
}
