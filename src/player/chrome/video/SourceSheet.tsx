import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { useLive } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { studyLangOfTrack } from '@/core/lang/packs'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { type CaptionTrack, type ChoiceScope, recallGroupChoice } from '@/transcripts/track-choice'
import { Button } from '@/ui/kit/buttons'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { SheetHeader } from '@/ui/kit/overlays/sheet-header'
import { findTrack } from '@/youtube/choose-track'
import {
  pickYtTrack,
  rememberForChannel,
  setYtSheet,
  useYtVideo,
  ytSubsLabel,
} from '@/youtube/video'
import { ChoiceRow, SheetCard } from './sheet-parts'

export const CAPTION_SOURCE = '字幕来源'

const close = () => setYtSheet(false)

/** Lets the user choose the caption track to study the open video with. */
export function YoutubeSourceSheet() {
  const { sheet, video, using } = useYtVideo()
  const { height } = useWindowDimensions()
  if (!sheet) return null
  const chosen = video && using && findTrack(video.tracks, using)
  return (
    <BottomSheet
      scrimTap={{ chromeID: 'youtube.source.scrim', chromeLabel: '收起', onPress: close }}
      accessibilityLabel={CAPTION_SOURCE}
      header={
        <SheetHeader
          title={CAPTION_SOURCE}
          close={{ chromeID: 'youtube.source.close', onPress: close }}
        />
      }
    >
      {video ? (
        <ScrollView style={{ maxHeight: Math.round(0.6 * height) }}>
          <SheetCard label={CAPTION_SOURCE}>
            {video.tracks.map((track, i) => (
              <ChoiceRow
                key={`${track.kind} ${track.lang} ${track.label}`}
                group="字幕"
                label={track.label}
                note={ytSubsLabel(track.kind)}
                isFirst={i === 0}
                isChosen={track === chosen}
                onPress={() => void pickYtTrack(track)}
              />
            ))}
          </SheetCard>
        </ScrollView>
      ) : (
        <View role="status" style={styles.none}>
          <TaText style={{ ...typo.caption13, color: 'text2' }}>正在拿字幕</TaText>
        </View>
      )}
      {using && video?.scope.group && <ForChannel scope={video.scope} using={using} />}
    </BottomSheet>
  )
}

/** Applies the chosen kind of captions to all videos of the channel. */
function ForChannel({ scope, using }: { scope: ChoiceScope; using: CaptionTrack }) {
  const groupChoice = useLive(['local_kv'], [scope], () => recallGroupChoice(db, scope))
  const isGroupChoice =
    groupChoice?.lang === studyLangOfTrack(using.lang) && groupChoice?.source === using.kind
  return (
    <View style={styles.channel}>
      <Button
        full
        variant="outline"
        height={36}
        icon={isGroupChoice ? 'check' : undefined}
        label="这个频道都先用这种字幕"
        disabled={isGroupChoice}
        tap={{ onPress: rememberForChannel }}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  none: { alignItems: 'center', paddingVertical: 24 },
  channel: { marginTop: 16, marginHorizontal: 16 },
})
