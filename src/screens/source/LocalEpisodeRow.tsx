import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ArtSpec } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type TypoSpec, typo } from '@/design/text/typo'
import type { ColorToken } from '@/design/theme'
import type { ControlTapProps } from '@/nav/tap'
import { RowShell, UnreadDot } from '@/ui/kit/list-rows'
import { Shrink } from '@/ui/kit/shrink'
import { ProgressBar } from '@/ui/kit/tags'
import { type OnRowLongPress, PressableRow } from '@/ui/rows/PressableRow'

export type LocalRowProps = {
  thumb: ArtSpec
  unread: boolean
  title: string
  /** What the file is, and how much of it was seen. */
  meta: string
  /** Which subtitles it has. */
  subs: string
  subsTone?: ColorToken
  /** Of the playback, from 0 to 1. */
  progress?: number
  current: boolean
  titleTap?: ControlTapProps
  /** Stands at the right end. */
  trailing?: ReactNode
  /** What a press anywhere on the row does. */
  onPress?: () => void
  onLongPress?: OnRowLongPress
}

/** One of the user's own videos or recordings in a card of rows. */
export function LocalEpisodeRow(props: LocalRowProps & { divider?: boolean }) {
  const { thumb, unread, title, meta, subs, subsTone = 'text2', progress, trailing } = props
  const { current, divider, titleTap, onPress, onLongPress } = props
  return (
    <RowShell divider={divider} current={current}>
      <PressableRow
        area={onPress && { testID: 'row.press', onPress }}
        onLongPress={onLongPress}
        art={<SourceArt {...thumb} />}
        title={
          <View style={styles.title}>
            {unread && <UnreadDot />}
            <Shrink>
              <TaText raw wrap="ellipsis" style={TITLE}>
                {title}
              </TaText>
            </Shrink>
          </View>
        }
        titleTap={titleTap}
        gap={4}
        trailing={trailing}
      >
        <TaText wrap="ellipsis" style={{ ...typo.caption13, color: 'text2' }}>
          {meta}
        </TaText>
        <SubsLine text={subs} style={{ ...typo.caption, color: subsTone }} />
        {progress !== undefined && <ProgressBar value={progress} style={styles.progress} />}
      </PressableRow>
    </RowShell>
  )
}

const TITLE: TypoSpec = { family: 'cn', size: 15, weight: 700, color: 'text' }

type SubsLineProps = { text: string; style: TypoSpec & { color: ColorToken } }

export const SubsLine = ({ text, style }: SubsLineProps) => (
  <View style={styles.subs}>
    <Icon name="captions" size={12} color={style.color} />
    <Shrink>
      <TaText wrap="ellipsis" style={style}>
        {text}
      </TaText>
    </Shrink>
  </View>
)

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  subs: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  progress: { marginTop: 4 },
})
