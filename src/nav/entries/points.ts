import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

// A point is called by its category and name; "@" leads to the line with that number.

const PAGE = 'back scope.played scope.all quick'
const FILTERS = 'filter.all filter.shukuyaku filter.zokugo'

export const pointsEntries: ScreenGroup = {
  H09: built(
    keysFrom(0, PAGE),
    keysFrom(4, 'filter.all filter.kansai filter.shukuyaku filter.casual filter.zokugo'),
    keysFrom(9, 'kansai.ya@53 kansai.ya@59 kansai.ya@61 kansai.ya@83'),
    keysFrom(13, 'kansai.yanen@57 kansai.yanen@61 kansai.yanen@67 kansai.yanen@77'),
    keysFrom(17, 'kansai.nen@63 kansai.nen@75 kansai.nen@81 kansai.nen@86'),
    keysFrom(21, 'kansai.yade@55 kansai.yade@63 kansai.honma kansai.honma@51'),
    keysFrom(25, 'kansai.shindoi kansai.shindoi.undo kansai.shindoi@54 more.kansai'),
    keysFrom(29, 'shukuyaku.n-no shukuyaku.n-no@53 shukuyaku.n-no@59 shukuyaku.n-no@83'),
    keysFrom(33, 'shukuyaku.n-no@86 shukuyaku.teru shukuyaku.teru@70 shukuyaku.teru@81'),
    keysFrom(37, 'shukuyaku.teta shukuyaku.teta@65 shukuyaku.n-nodewa shukuyaku.n-nodewa@68'),
    keysFrom(41, 'shukuyaku.ja-dewa shukuyaku.ja-dewa@68 more.shukuyaku'),
    keysFrom(49, 'kansai.ya kansai.yanen kansai.nen kansai.yade'),
  ),
  H09b: built(
    keysFrom(0, `${PAGE} ${FILTERS}`),
    keysFrom(7, 'shukuyaku.teru shukuyaku.teru@1 shukuyaku.n-no shukuyaku.n-no@2'),
    keysFrom(11, 'shukuyaku.chau shukuyaku.chau@2 zokugo.meccha zokugo.meccha@1'),
  ),
  H09c: built(
    keysFrom(0, `${PAGE} ${FILTERS}`),
    keysFrom(7, 'shukuyaku.chatte shukuyaku.chatte@58 shukuyaku.n-no shukuyaku.n-no@58'),
    keysFrom(11, 'zokugo.meccha zokugo.meccha@58 video.resume'),
    { 'video.open': 18 },
  ),
  H09d: built(
    keysFrom(0, `${PAGE} ${FILTERS}`),
    keysFrom(7, 'shukuyaku.n-no shukuyaku.n-no@2 shukuyaku.n-no@4 shukuyaku.n-no@6'),
    keysFrom(11, 'shukuyaku.teru shukuyaku.teru@1 shukuyaku.teru@6'),
    keysFrom(14, 'shukuyaku.chau shukuyaku.chau@2 zokugo.meccha zokugo.meccha@1'),
  ),
  H09e: built(
    keysFrom(0, `${PAGE} ${FILTERS}`),
    keysFrom(7, 'shukuyaku.chatte shukuyaku.chatte.undo shukuyaku.chatte@58'),
    keysFrom(10, 'shukuyaku.n-no shukuyaku.n-no@58 zokugo.meccha zokugo.meccha@58 video.resume'),
    { 'video.open': 19 },
  ),
}
