import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom, numbered, planned } from './shared'

const LIST_KEYS = keysFrom(
  0,
  'view.list view.feed settings continue.0 continue.1 continue.2 startQueue',
)

export const todayEntries: ScreenGroup = {
  H01: built(LIST_KEYS, keysFrom(7, `markAllRead ${numbered('unread', 6)}`)),
  H02: built(
    keysFrom(0, 'settings sample move search level rec.0.sub rec.1.sub rec.2.sub'),
    keysFrom(12, 'rec.0.open rec.1.open rec.2.open'),
  ),
  H62: built(LIST_KEYS, { undo: 12 }),
  H64: built(
    keysFrom(0, 'view.list view.feed settings scope.rec scope.subs'),
    keysFrom(5, 'filter.all filter.episode filter.video filter.article'),
    keysFrom(9, 'card.0.open card.0.more card.1.open card.1.more'),
    keysFrom(13, 'card.2.open card.2.more card.2.sub card.3.open card.3.more'),
    keysFrom(18, 'card.4.open card.4.more card.4.sub card.5.open card.5.more'),
    keysFrom(28, 'menu.notInterested menu.noShow'),
    keysFrom(30, 'card.0.title card.1.title card.2.title card.3.title card.4.title card.5.title'),
  ),
  H68: planned(),
}
