import { apartGuid, itemKeyOf, withoutTrackers } from '@/core/db/keys'
import type { FeedItem } from '@/core/db/parsed-feed'

// Keys go by the id of an item, or without one by its address, title and time. They are stored with
// all that the user has of the item, and so must come out the same whatever the app learns to read.

/** The item with the key that it has always had. `then` is what the app first made of the entry. */
export function withFormerKey(item: FeedItem, then: FeedItem): FeedItem {
  const formerKey = itemKeyOf('', then)
  return itemKeyOf('', item) === formerKey ? item : { ...item, guid: formerKey.slice(1) }
}

/** Some feeds give many items one id. Each of them then goes by its own address too. */
export function tellApart(items: FeedItem[]): FeedItem[] {
  const groups = new Map<string, FeedItem[]>()
  for (const item of items)
    if (item.guid) groups.set(item.guid, [...(groups.get(item.guid) ?? []), item])
  return items.map(item => {
    const { guid = '' } = item
    const group = groups.get(guid) ?? []
    const countOf = (of: typeof linkOf) => new Set(group.map(of)).size
    // The links of many podcasts all lead to the same page, or nearly all.
    const addressOf = countOf(linkOf) < countOf(audioOf) ? audioOf : linkOf
    const address = countOf(addressOf) > 1 && addressOf(item)
    return address ? { ...item, guid: apartGuid(guid, address), sharedGuid: guid } : item
  })
}

const linkOf = ({ link }: FeedItem) => link
const audioOf = ({ audioUrl }: FeedItem) => audioUrl && withoutTrackers(audioUrl)
