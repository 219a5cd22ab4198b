import type { ScreenGroup } from '../screen-registry'
import { keysFrom, planned } from './shared'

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
  H03: planned(SHOW_KEYS, { 'ep128.title': 22 }),
  H03b: planned(SHOW_KEYS, keysFrom(22, `${UNSUB_SHEET} ep128.title`)),
  H52: planned(SITE_KEYS, keysFrom(13, ARTICLES)),
  H52b: planned(SITE_KEYS, keysFrom(13, `${UNSUB_SHEET} ${ARTICLES}`)),
  H54: planned(CHANNEL_KEYS, keysFrom(10, VIDEOS)),
  H54b: planned(CHANNEL_KEYS, keysFrom(10, `${UNSUB_SHEET} ${VIDEOS}`)),
  H70: planned(keysFrom(0, 'back more shitamachi-2.title shitamachi-4.pickSubs')),
}
