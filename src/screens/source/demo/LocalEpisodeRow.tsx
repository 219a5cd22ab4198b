import { StyleSheet, View } from 'react-native'
import { SourceArt } from '@/design/art/SourceArt'
import { TaText } from '@/design/text/TaText'
import { type TypoSpec, typo } from '@/design/text/typo'
import { RowShell, UnreadDot } from '@/ui/kit/list-rows'
import { ProgressBar } from '@/ui/kit/progress-bar'
import { Shrink } from '@/ui/kit/shrink'
import { PressableRow } from '@/ui/rows/PressableRow'
import { type LocalRowProps, SubtitlesLine } from '../EpisodeTiles'

/** One of the user's own videos or recordings, in a list of rows. */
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
        <SubtitlesLine text={subs} style={{ ...typo.caption, color: subsTone }} />
        {progress !== undefined && <ProgressBar value={progress} style={styles.progress} />}
      </PressableRow>
    </RowShell>
  )
}

const TITLE: TypoSpec = { family: 'cn', size: 15, weight: 700, color: 'text' }

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  progress: { marginTop: 4 },
})
