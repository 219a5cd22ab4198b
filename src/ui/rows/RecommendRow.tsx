import { StyleSheet, View } from 'react-native'
import type { ArtSpec } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { Button } from '../kit/buttons'
import { Grow, META, RowShell, TITLE_JP } from '../kit/list-rows'
import { Shrink } from '../kit/shrink'
import { DemoBadge, Tag } from '../kit/tags'

export type RecommendRowProps = {
  art: ArtSpec
  title: string
  /** Difficulty level, such as "N3". */
  level?: string
  /** Publisher. */
  platform?: string
  meta: string
  titleTap?: ControlTapProps
  action:
    | { kind: 'add'; label: string; tap: ControlTapProps }
    | { kind: 'subscribed'; label: string }
  divider?: boolean
  demo?: boolean
}

/** A recommended show, with a button to subscribe. */
export function RecommendRow({ art, meta, action, divider, ...title }: RecommendRowProps) {
  return (
    <RowShell divider={divider} style={styles.row}>
      <SourceArt {...art} />
      <Grow gap={4}>
        <TitleLine {...title} />
        <TaText wrap="ellipsis" style={META}>
          {meta}
        </TaText>
      </Grow>
      {action.kind === 'add' ? (
        <Button
          variant="outline"
          icon="plus"
          height={32}
          weight={600}
          label={action.label}
          tap={action.tap}
        />
      ) : (
        <Subscribed label={action.label} />
      )}
    </RowShell>
  )
}

type TitleLineProps = Pick<RecommendRowProps, 'title' | 'level' | 'platform' | 'demo' | 'titleTap'>

function TitleLine({ title, level, platform, demo, titleTap }: TitleLineProps) {
  const line = (
    <>
      <Shrink>
        <TaText wrap="ellipsis" style={TITLE_JP}>
          {title}
        </TaText>
      </Shrink>
      {level && <Tag kind="level" text={level} />}
      {platform && <Tag kind="miniWide" text={platform} />}
      {demo && <DemoBadge />}
    </>
  )
  if (!titleTap) return <View style={styles.title}>{line}</View>
  return (
    <Tap {...titleTap} role="link" hitSlop={TITLE_SLOP} style={styles.title}>
      {line}
    </Tap>
  )
}

const TITLE_SLOP = { top: 12, bottom: 12 }

const Subscribed = ({ label }: { label: string }) => (
  <View testID="recommend.subscribed" style={styles.subscribed}>
    <Icon name="check" size={13} color="text3" />
    <TaText wrap="nowrap" style={{ family: 'cn', size: 13, weight: 400, color: 'text3' }}>
      {label}
    </TaText>
  </View>
)

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  subscribed: { flexDirection: 'row', alignItems: 'center', gap: 4, flexShrink: 0 },
})
