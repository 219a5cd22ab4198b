import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

const SHOW_KEYS = {
  ...keysFrom(0, 'back more subscribed desc.expand desc.zh help.prepare prepare notify'),
  ...keysFrom(8, 'ep131.stop ep130.play ep129.resume ep129.play ep128.saved ep128.points'),
  ...keysFrom(14, 'ep128.play ep127.download ep126.retry'),
}
const SITE_KEYS = keysFrom(
  0,
  'back more subscribed help.prepare prepare notify members.origin dokusho.title',
)
const CHANNEL_KEYS = keysFrom(0, 'back more subscribed notify help.list')

const UNSUB_SHEET = 'unsub.scrim unsub.cancel unsub.confirm'
const ARTICLES = 'benri.title sento.title members.title'
const VIDEOS = 'gyomu.title tokyo-week.title roomtour.title jikka.title nabe.title'

export const sourceEntries: ScreenGroup = {
  H03: built(SHOW_KEYS, { 'ep128.title': 22 }),
  H03b: built(SHOW_KEYS, keysFrom(22, `${UNSUB_SHEET} ep128.title`)),
  H52: built(SITE_KEYS, keysFrom(13, ARTICLES)),
  H52b: built(SITE_KEYS, keysFrom(13, `${UNSUB_SHEET} ${ARTICLES}`)),
  H54: built(CHANNEL_KEYS, keysFrom(10, VIDEOS)),
  H54b: built(CHANNEL_KEYS, keysFrom(10, `${UNSUB_SHEET} ${VIDEOS}`)),
  H70: built(keysFrom(0, 'back more shitamachi-2.title shitamachi-4.pickSubs')),
}
