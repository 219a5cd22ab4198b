import type { ScreenGroup } from '../screen-registry'
import { appearanceKeys, built, keysFrom } from './shared'

const TOP = 'back points more origin'

const ARTICLE_KEYS = keysFrom(
  0,
  `${TOP} replay prev pause next collect repeat repeat.count speed mask`,
)

export const articleEntries: ScreenGroup = {
  H53: built(ARTICLE_KEYS),
  H53b: built(
    ARTICLE_KEYS,
    keysFrom(13, 'explain.scrim explain.close style.help point.collapse known.help known report'),
  ),
  H53c: built(
    ARTICLE_KEYS,
    keysFrom(13, 'menu.explain menu.collect menu.card menu.copy menu.report menu.scrim'),
  ),
  H53d: built(ARTICLE_KEYS, keysFrom(13, 'more.appearance more.browser more.saved')),
  H18b: built(keysFrom(0, TOP), appearanceKeys),
  H58: built(keysFrom(0, 'back more origin')),
}
