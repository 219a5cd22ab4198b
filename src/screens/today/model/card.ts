import { clockLabel } from '@/core/labels'
import type { ArtName } from '@/design/art/Art'
import type { ArtSpec, Letter } from '@/design/art/art-spec'
import type { IconName } from '@/design/icons/Icon'
import type { Family } from '@/design/text/faces'
import type { TextRun } from '@/design/text/ta-layout'
import type { Rich } from '@/ui/kit/list-rows'
import type { ArticlePlatform } from './article-platform'

export type CardKind = 'episode' | 'article' | 'video'

export const KIND_ICON = { episode: 'headphones', article: 'article', video: 'video' } as const

/** A length, on a picture. */
export type CardBadge = { icon: IconName; text: Rich }

type PictureLook = {
  look: 'cover' | 'thumb'
  image: ArtName | { uri: string }
  /** The picture's height. */
  h: number
  badge?: CardBadge
}

export type TextLook = { kindIcon: IconName; head: Rich } & (
  | { look: 'text'; body: string }
  | {
      look: 'quote'
      quote: readonly TextRun[]
      /** How many speech points the item has. */
      points: Rich
    }
)

/** What a card shows above its title. */
export type CardLook = PictureLook | TextLook

export type CardSource = { art: ArtSpec; name: string }

/** How far an item was heard. */
export type Played = { done: boolean; ratio: number }

/** An item or a recommended show in the feed. */
export type FeedCardView = {
  key: string
  kind: CardKind
  /** Its place in the designed feed, by which its controls are known. */
  slot?: number
  look: CardLook
  title: string
  /** Stands for a whole show. */
  show?: true
  source: CardSource & {
    /** Of its name: a reason to listen is in Chinese. */
    family?: 'cn'
    platform?: ArticlePlatform | null
  }
  showKey: string
  showTitle: string
  recommended: boolean
  unread: boolean
  played?: Played
  publishedAt?: number | null
  /** On designed cards that offer a subscription. */
  subscribe?: { done: boolean }
  params: { id: string }
  /** Without it, the card's control leads on by itself. */
  onOpen?: () => void
}

/** A text in a font of its own. */
export const run = (family: Family, text: string): TextRun => ({
  kind: 'text',
  text,
  style: { family },
})

/** Where the card comes from. */
export const sourceRun = ({ source, showTitle }: FeedCardView): TextRun =>
  run(source.family ?? 'jp', source.name || showTitle)

export const clockRun = (seconds: number): TextRun => run('mono', clockLabel(seconds))

export const minuteRuns = (minutes: number): TextRun[] => [
  run('mono', String(minutes)),
  run('cn', ' 分'),
]

export const aboutMinutes = (minutes: number): TextRun[] => [
  run('cn', '约 '),
  ...minuteRuns(minutes),
]

export const plainText = (text: Rich): string =>
  typeof text === 'string' ? text : text.map(part => part.text).join('')

/** How high a card's picture is. */
export function pictureHeight(kind: CardKind, width: number): number {
  if (kind === 'video') return Math.round((width * 9) / 16)
  return kind === 'article' ? Math.round((width * 3) / 4) : width
}

/** How long the item is, as its card shows it. */
export function lengthOf(look: CardLook): string {
  if ('head' in look) return plainText(look.head)
  return look.badge ? plainText(look.badge.text) : ''
}

/** Stands in place of a picture that can't be had. */
export const letterOf = (art: ArtSpec): Letter | undefined =>
  'fallback' in art ? art.fallback : undefined

/** The picture whose colours the card takes. */
export const coverUriOf = (look: CardLook): string | null =>
  'image' in look && typeof look.image === 'object' ? look.image.uri : null
