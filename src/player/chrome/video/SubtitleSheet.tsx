import { StyleSheet, View } from 'react-native'
import { joinDot } from '@/core/labels'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { SheetHeader } from '@/ui/kit/overlays/sheet-header'
import type { PlayerProps } from '../../types'
import { ChangeRow, FileRow, SheetCard } from './sheet-parts'

/** The subtitle file of the demo's local video. */
export const SubtitleSheet = ({ view, act, tap }: PlayerProps) => (
  <BottomSheet
    scrimTap={tap('subs.scrim', act.closeOverlay)}
    accessibilityLabel="字幕"
    header={<SheetHeader title="字幕" close={tap('subs.close', act.closeOverlay)} />}
  >
    <View style={styles.title}>
      <TaText wrap="ellipsis" style={{ ...typo.caption, family: 'jp', color: 'text3' }}>
        {joinDot(view.source?.title, view.item.title)}
      </TaText>
    </View>
    <SheetCard>
      <FileRow name="第02話.ja-zh.ass" note="简日双语 · 和视频在同一个文件夹" />
      <ChangeRow tap={tap('subs.change')} />
    </SheetCard>
  </BottomSheet>
)

const styles = StyleSheet.create({
  title: { marginHorizontal: 20, marginBottom: 12 },
})
