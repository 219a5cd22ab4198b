import { StyleSheet, View } from 'react-native'
import type { ArtSpec } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { CircleButton } from '@/ui/kit/buttons'
import {
  Grow,
  META,
  type Rich,
  RichText,
  RowShell,
  type RowStatus,
  StatusLine,
  TITLE_JP,
  WithDemo,
} from '@/ui/kit/list-rows'
import { ProgressBar } from '@/ui/kit/progress-bar'
import { Shrink } from '@/ui/kit/shrink'

export type ContinueRowProps = {
  art: ArtSpec
  /** Such as "接着听". */
  label: string
  title: string
  /** The show, and the remaining time. */
  source: Rich
  /** From 0 to 1. */
  progress: number
  action: { icon: IconName; variant: 'primary' | 'outline'; tap: ControlTapProps }
  divider?: boolean
  demo?: boolean
}

/** An item that the user has begun. Only its button resumes it. */
export function ContinueRow(props: ContinueRowProps) {
  const { art, label, title, source, progress, action, divider, demo } = props
  return (
    <RowShell divider={divider} style={[styles.row, styles.continueRow]}>
      <SourceArt {...art} />
      <Grow gap={4}>
        <TaText style={META}>{label}</TaText>
        <Title text={title} demo={demo} />
        <RichText text={source} wrap="ellipsis" style={META} />
        <ProgressBar value={progress} />
      </Grow>
      <CircleButton {...action} size={40} />
    </RowShell>
  )
}

const Title = ({ text, demo }: { text: string; demo?: boolean }) => (
  <WithDemo demo={demo}>
    <TaText wrap="ellipsis" style={TITLE_JP}>
      {text}
    </TaText>
  </WithDemo>
)

export type UnreadRowProps = {
  art: ArtSpec
  kindIcon: IconName
  source: string
  title: string
  status: RowStatus
  tap: ControlTapProps
  divider?: boolean
  demo?: boolean
}

/** An item that the user hasn't opened yet. */
export function UnreadRow(props: UnreadRowProps) {
  const { art, kindIcon, source, title, status, tap, divider, demo } = props
  return (
    <RowShell divider={divider}>
      <Tap {...tap} role="link" style={styles.row}>
        <SourceArt {...art} />
        <Grow gap={4}>
          <View style={styles.source}>
            <Icon name={kindIcon} size={13} color="text2" />
            <Shrink>
              <TaText wrap="ellipsis" style={{ ...META, family: 'jp' }}>
                {source}
              </TaText>
            </Shrink>
          </View>
          <Title text={title} demo={demo} />
          {(status.status !== 'idle' || status.text !== '') && <StatusLine {...status} />}
        </Grow>
      </Tap>
    </RowShell>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  continueRow: { paddingRight: 12 },
  source: { flexDirection: 'row', alignItems: 'center', gap: 4 },
})
