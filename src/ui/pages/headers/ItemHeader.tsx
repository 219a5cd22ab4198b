import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ArtSpec } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { ControlTapProps } from '@/nav/tap'
import { Grow, type ItemStatus, type Rich, RichText, STATUS_LEAD } from '../../kit/list-rows'
import { MaybeTap } from '../../kit/maybe-tap'
import { Shrink } from '../../kit/shrink'
import { ShowLink, type ShowLinkProps } from './ShowLink'

type Props = {
  art: ArtSpec
  artTap?: ControlTapProps
  title: string
  show?: Omit<ShowLinkProps, 'wrap'>
  /** '' if unknown. */
  meta: string
  status?: { status: ItemStatus; text?: Rich }
  /** Buttons for the item. */
  actions?: ReactNode
}

/** The header of an episode's or a video's page. */
export function ItemHeader({ art, artTap, title, show, meta, status, actions }: Props) {
  return (
    <View>
      <View style={styles.head}>
        <MaybeTap tap={artTap}>
          <SourceArt {...art} />
        </MaybeTap>
        <Grow>
          <TaText
            heading={1}
            style={{ family: 'jp', size: 17, weight: 700, lineHeight: 1.4, color: 'text' }}
          >
            {title}
          </TaText>
          {show && <ShowLink {...show} />}
          {meta !== '' && (
            <View style={{ marginTop: show ? 2 : 8 }}>
              <TaText style={{ ...typo.num12, color: 'text3' }}>{meta}</TaText>
            </View>
          )}
          {status?.text && <Status status={status.status} text={status.text} />}
        </Grow>
      </View>
      {actions && <View style={styles.actions}>{actions}</View>}
    </View>
  )
}

function Status({ status, text }: { status: ItemStatus; text: Rich }) {
  const lead = STATUS_LEAD[status]
  return (
    <View style={styles.status}>
      {lead && lead !== 'bar' && <Icon name={lead} size={13} color="text2" />}
      <Shrink>
        <RichText text={text} style={{ ...typo.caption, color: 'text2' }} />
      </Shrink>
    </View>
  )
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 14,
    paddingTop: 4,
    paddingHorizontal: 16,
  },
  status: { flexDirection: 'row', alignItems: 'center', gap: 4, marginTop: 6 },
  actions: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 16,
    marginHorizontal: 16,
  },
})
