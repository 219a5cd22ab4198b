import { StyleSheet, View } from 'react-native'
import { SourceArt } from '@/design/art/SourceArt'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout, radius } from '@/design/tokens'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { Grow, RichText, UnreadDot } from '@/ui/kit/list-rows'
import type { CardBadge, CardLook, CardSource } from '../model/card'

export type FeedCardProps = CardLook & {
  w: number
  title: string
  source: CardSource
  unread?: boolean
  /** Shown instead of the unread dot. */
  subscribe?: { label: string; done: boolean; tap: ControlTapProps }
  openTap: ControlTapProps
  titleTap: ControlTapProps
  moreTap: ControlTapProps
  menuOpen?: boolean
}

type Look<Name extends CardLook['look']> = Extract<FeedCardProps, { look: Name }>

/** An item or a recommended show in the designed feed. */
export function FeedCard(props: FeedCardProps) {
  const { w, title, source, unread, subscribe, titleTap } = props
  return (
    <View testID="feed.card" style={[styles.card, { width: w }]}>
      {'image' in props ? <PictureFace {...props} /> : <PanelFace {...props} />}
      <Tap {...titleTap} role="link">
        <TaText
          wrap={{ clamp: 2 }}
          style={{
            family: 'jp',
            size: 14,
            weight: 700,
            lineHeight: 1.4,
            palt: true,
            color: 'text',
          }}
        >
          {title}
        </TaText>
      </Tap>
      <View style={styles.source}>
        <SourceArt {...source.art} />
        <Grow>
          <TaText wrap="ellipsis" style={{ family: 'jp', size: 12, weight: 400, color: 'text2' }}>
            {source.name}
          </TaText>
        </Grow>
        {subscribe ? <SubscribePill {...subscribe} /> : unread && <UnreadDot />}
      </View>
    </View>
  )
}

function PictureFace(props: Look<'cover' | 'thumb'>) {
  const { look, image, w, h, badge, openTap, moreTap, menuOpen } = props
  const { c } = useTheme()
  return (
    <View>
      <Tap {...openTap} role="link">
        <SourceArt kind={look} art={image} size={w} h={h} radius={radius.panel} />
        {badge && <Badge {...badge} />}
      </Tap>
      <Tap {...moreTap} style={styles.more}>
        <View
          testID="feed.more"
          style={[styles.moreChip, { backgroundColor: menuOpen ? c.text : c.videoChip }]}
        >
          <Icon name="more" size={16} color={menuOpen ? 'onPrimary' : 'text'} />
        </View>
      </Tap>
    </View>
  )
}

function Badge({ icon, text }: CardBadge) {
  const fill = { backgroundColor: useTheme().c.rankBadge }
  return (
    <View testID="feed.badge" style={[styles.badge, fill]}>
      <Icon name={icon} size={11} />
      <RichText
        text={text}
        wrap="nowrap"
        style={{ family: 'cn', size: 11, weight: 600, color: 'text' }}
      />
    </View>
  )
}

function PanelFace(props: Look<'text' | 'quote'>) {
  const { kindIcon, head, openTap, moreTap } = props
  const { c } = useTheme()
  return (
    <View>
      <Tap
        {...openTap}
        role="link"
        style={[styles.panel, { backgroundColor: c.panel, borderColor: c.line }]}
      >
        <View style={styles.head}>
          <Icon name={kindIcon} size={12} color="text3" />
          <Grow>
            <RichText
              text={head}
              wrap={props.look === 'text' ? 'ellipsis' : 'nowrap'}
              style={{
                family: 'mono',
                size: 11,
                weight: 400,
                color: 'text3',
              }}
            />
          </Grow>
        </View>
        {props.look === 'text' ? <Summary text={props.body} /> : <Quote {...props} />}
      </Tap>
      <Tap {...moreTap} style={styles.more}>
        <Icon name="more" size={18} color="text3" />
      </Tap>
    </View>
  )
}

const Summary = ({ text }: { text: string }) => (
  <TaText
    wrap={{ clamp: 4 }}
    style={{
      family: 'jpSerif',
      size: 15,
      weight: 400,
      lineHeight: 1.8,
      palt: true,
      color: 'text',
    }}
  >
    {text}
  </TaText>
)

const Quote = ({ quote, points }: Pick<Look<'quote'>, 'quote' | 'points'>) => (
  <>
    <TaText
      runs={quote}
      style={{
        family: 'jpSerif',
        size: 16,
        weight: 400,
        lineHeight: 1.7,
        palt: true,
        color: 'text',
      }}
    />
    <View style={styles.points}>
      <Icon name="colloquial" size={13} color="text2" />
      <RichText text={points} style={{ family: 'cn', size: 12, weight: 400, color: 'text2' }} />
    </View>
  </>
)

function SubscribePill({ label, done, tap }: NonNullable<FeedCardProps['subscribe']>) {
  const { c } = useTheme()
  return (
    <Tap {...tap} box={{ h: layout.hit, m: [-12, 0] }} style={styles.subscribe}>
      <View testID="feed.subscribe" style={[styles.pill, { borderColor: c.outline }]}>
        <Icon name={done ? 'check' : 'plus'} size={12} />
        <TaText wrap="nowrap" style={{ family: 'cn', size: 12, weight: 600, color: 'text' }}>
          {label}
        </TaText>
      </View>
    </Tap>
  )
}

const styles = StyleSheet.create({
  card: { gap: 8 },
  badge: {
    position: 'absolute',
    right: 7,
    bottom: 7,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 20,
    paddingHorizontal: 7,
    borderRadius: 10,
  },
  more: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: layout.hit,
    height: layout.hit,
    alignItems: 'center',
    justifyContent: 'center',
  },
  moreChip: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
  },
  panel: { gap: 8, padding: 12, borderWidth: 1, borderRadius: radius.panel },
  head: { flexDirection: 'row', alignItems: 'center', gap: 4, height: 20, paddingRight: 24 },
  points: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  source: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 20 },
  subscribe: { minWidth: layout.hit, alignItems: 'flex-end', justifyContent: 'center' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 28,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderRadius: 14,
  },
})
