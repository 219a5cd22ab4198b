import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ArtName } from '@/design/art/Art'
import type { ArtSpec, Letter } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { type Rich, RichText } from '@/ui/kit/list-rows'
import { Shrink } from '@/ui/kit/shrink'
import { SKIN_RADIUS, SKIN_SPACE, Tinted, TONE_CARD, useSkin } from '@/ui/skin/surfaces'
import type { ArticlePlatform } from '../model/article-platform'
import { type CardKind, type CardLook, coverUriOf, type Played, type TextLook } from '../model/card'
import { PlatformIcon } from './PlatformIcon'
import { PlayedRing } from './PlayedRing'

type Props = {
  w: number
  kind: CardKind
  look: CardLook
  /** Shown if the picture is unavailable. */
  fallback?: Letter
  title: string
  meta: Rich
  /** Length, shown on the item's picture. */
  duration?: string
  played?: Played
  platform?: ArticlePlatform | null
  /** Shown before the meta line. */
  authorArt?: ArtSpec
  /** Whether the card stands for a whole show. */
  show?: boolean
  tap: ControlTapProps
}

/** A card for an item or a recommended show, in the colours of its cover. */
export function HomeCard(props: Props) {
  const { w, look, title, meta, authorArt, show, tap } = props
  return (
    <Tap {...tap} role="link" style={[styles.card, { width: w }]}>
      <Tinted
        testID={show ? 'home.card.show' : 'home.card'}
        uri={coverUriOf(look)}
        dir="v"
        tone={TONE_CARD}
        radius={SKIN_RADIUS.card}
      >
        <Face {...props} />
        <View style={styles.texts}>
          <TaText
            wrap={{ clamp: show ? 2 : 3 }}
            style={{
              family: 'jp',
              size: 13.5,
              weight: 700,
              lineHeight: 1.34,
              palt: true,
              color: 'skin.text',
            }}
          >
            {title}
          </TaText>
          <View style={styles.meta}>
            {authorArt && (
              <View testID="home.author" style={styles.author}>
                <SourceArt {...authorArt} size={16} />
              </View>
            )}
            <Shrink>
              <RichText
                text={meta}
                wrap="ellipsis"
                style={{
                  family: 'jp',
                  size: 11.5,
                  weight: 400,
                  color: 'skin.sub',
                }}
              />
            </Shrink>
          </View>
        </View>
      </Tinted>
    </Tap>
  )
}

function Face(props: Props) {
  const { w, kind, look, fallback, duration, played, platform, show } = props
  const badge = <KindBadge kind={kind} platform={platform} />
  if (!('image' in look)) return <TextFace look={look}>{badge}</TextFace>
  if (show) {
    return (
      <ShowFace image={look.image} fallback={fallback} w={w}>
        {badge}
      </ShowFace>
    )
  }
  return (
    <View style={{ width: w, height: look.h }}>
      <SourceArt
        kind={look.look}
        art={look.image}
        size={w}
        h={look.h}
        radius={0}
        fallback={fallback}
      />
      {badge}
      {duration && <Duration text={duration} />}
      {played && (
        <View style={styles.played}>
          <PlayedRing played={played} on="card" />
        </View>
      )}
    </View>
  )
}

type TextFaceProps = { look: TextLook; children: ReactNode }

const TextFace = ({ look, children }: TextFaceProps) => (
  <View style={styles.textFace}>
    <RichText
      text={look.look === 'quote' ? look.quote : look.body}
      wrap={{ clamp: 4 }}
      style={{
        family: 'jp',
        size: 11.5,
        weight: 400,
        lineHeight: 1.6,
        palt: true,
        color: 'skin.text2',
      }}
    />
    {children}
  </View>
)

type ShowFaceProps = {
  image: ArtName | { uri: string }
  fallback?: Letter
  w: number
  children: ReactNode
}

/** The cover of a show, drawn on top of a pile. */
function ShowFace({ image, fallback, w, children }: ShowFaceProps) {
  const skin = useSkin()
  const size = w - 2 * SHOW_SIDE
  return (
    <View testID="home.show.cover" style={styles.show}>
      <View style={[styles.tab, styles.backTab, { backgroundColor: skin.showTab2 }]} />
      <View style={[styles.tab, styles.frontTab, { backgroundColor: skin.showTab1 }]} />
      <View style={styles.cover}>
        <SourceArt
          kind="cover"
          art={image}
          size={size}
          radius={SKIN_RADIUS.cardInner}
          fallback={fallback}
        />
        {children}
      </View>
    </View>
  )
}

const SHOW_SIDE = 8

function KindBadge({ kind, platform }: Pick<Props, 'kind' | 'platform'>) {
  const { color } = useTheme()
  const skin = useSkin()
  switch (kind) {
    case 'video':
      return (
        <View
          testID="home.mark.video"
          style={[styles.badge, styles.video, { backgroundColor: color('fixed.youtube') }]}
        >
          <Icon name="play" size={10} color="fixed.white" />
        </View>
      )
    case 'episode':
      return (
        <View
          testID="home.mark.episode"
          style={[styles.badge, styles.episode, { backgroundColor: skin.coverChip }]}
        >
          <Icon name="headphones" size={13} color="skin.coverChipText" />
        </View>
      )
    case 'article':
      return (
        <View style={styles.badge}>
          <PlatformIcon platform={platform} size={22} radius={SKIN_RADIUS.showTab} />
        </View>
      )
  }
}

function Duration({ text }: { text: string }) {
  const fill = { backgroundColor: useSkin().durChip }
  return (
    <View testID="home.duration" style={[styles.duration, fill]}>
      <TaText
        wrap="nowrap"
        style={{
          family: 'mono',
          size: 11,
          weight: 500,
          color: 'skin.coverChipText',
        }}
      >
        {text}
      </TaText>
    </View>
  )
}

const EDGE = 6

const styles = StyleSheet.create({
  card: { borderRadius: SKIN_RADIUS.card, overflow: 'hidden' },
  texts: {
    gap: 4,
    paddingTop: 8,
    paddingHorizontal: SKIN_SPACE.cardTextX,
    paddingBottom: 10,
  },
  meta: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  author: { width: 16, height: 16, borderRadius: 8, overflow: 'hidden', flexShrink: 0 },
  textFace: { paddingTop: 36, paddingHorizontal: SKIN_SPACE.cardTextX, paddingBottom: 2 },
  show: { paddingTop: 15, paddingHorizontal: SHOW_SIDE },
  tab: {
    position: 'absolute',
    height: 6,
    borderTopLeftRadius: SKIN_RADIUS.showTab,
    borderTopRightRadius: SKIN_RADIUS.showTab,
  },
  backTab: { top: 1, left: 22, right: 22 },
  frontTab: { top: 5, left: 14, right: 14 },
  cover: { borderRadius: SKIN_RADIUS.cardInner, overflow: 'hidden' },
  badge: { position: 'absolute', left: EDGE, top: EDGE },
  video: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 26,
    height: 20,
    borderRadius: 5,
  },
  episode: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 24,
    height: 24,
    borderRadius: 12,
  },
  duration: {
    position: 'absolute',
    right: EDGE,
    top: EDGE,
    justifyContent: 'center',
    height: 21,
    paddingHorizontal: 7,
    borderRadius: SKIN_RADIUS.durChip,
  },
  played: { position: 'absolute', right: EDGE, bottom: EDGE },
})
