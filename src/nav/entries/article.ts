import type { ScreenGroup } from '../screen-registry'
import { appearanceKeys, keysFrom, planned } from './shared'

const TOP = 'back points more origin'

const ARTICLE_KEYS = keysFrom(
  0,
  `${TOP} replay prev pause next collect repeat repeat.count speed mask`,
)

export const articleEntries: ScreenGroup = {
  H53: planned(ARTICLE_KEYS),
  H53b: planned(
    ARTICLE_KEYS,
    keysFrom(13, 'explain.scrim explain.close style.help point.collapse known.help known report'),
  ),
  H53c: planned(
    ARTICLE_KEYS,
    keysFrom(13, 'menu.explain menu.collect menu.card menu.copy menu.report menu.scrim'),
  ),
  H53d: planned(ARTICLE_KEYS, keysFrom(13, 'more.appearance more.browser more.saved')),
  H18b: planned(keysFrom(0, TOP), appearanceKeys),
  H58: planned(keysFrom(0, 'back more origin')),
}
