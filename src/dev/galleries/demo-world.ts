import type { StudyCue } from '@/analysis/item-study'
import { ITEM, SRC } from '@/core/state/demo-ids'
import { artOf } from '@/design/art/art-spec'
import { sel } from '@/scenes/demo'
import { toRubyTokens } from '@/ui/transcript/tokens'

// Demo data used by the galleries.

export const SHOW = sel.source(SRC.yurutto)!
export const SHOW_COVER = artOf(SHOW.art, 96)
export const SITE = sel.source(SRC.kurashi)!
export const EPISODE = sel.item(ITEM.ep128)!
export const ARTICLE = sel.item(ITEM.sento)!
export const EPISODE_LINES = sel.study(ITEM.ep128)!.cues
/** The line shown on the player's main screens. */
export const SHOWCASE = EPISODE_LINES.find(({ index }) => index === 86)!
/** A line in blunt speech. */
export const BLUNT_LINE = sel.study(ITEM.ep57)!.cues[0]!
export const ARTICLE_LINES = sel.study(ITEM.sento)!.cues

/** A cover to take colours from. */
export const REMOTE_COVER = 'https://picture.example/orange.png'

export const wordsOf = (line: StudyCue) => toRubyTokens(line, { currentWord: null, readUpTo: 0 })
