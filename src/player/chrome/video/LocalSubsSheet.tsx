import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { pickSubtitlesFor } from '@/books/local/import-actions'
import { LOCAL_TEXT, offsetLabel } from '@/books/local/local-text'
import { useItemSubtitles } from '@/books/local/source-view'
import { nudgeSubtitles, setSubtitleEncoding } from '@/books/local/store'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { ENCODING_LABELS, ENCODINGS } from '@/transcripts/subtitles/decode-text'
import { Button } from '@/ui/kit/buttons'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { SheetHeader } from '@/ui/kit/overlays/sheet-header'
import { ChangeRow, ChoiceRow, FileRow, SheetCard } from './sheet-parts'

type Props = { itemKey: ItemKey; onClose: () => void }

/** Subtitle settings for one of the user's own files: the file, its timing and its encoding. */
export function LocalSubsSheet({ itemKey, onClose }: Props) {
  const { title, chosen, isGarbled } = useItemSubtitles(itemKey)
  const { height } = useWindowDimensions()
  return (
    <BottomSheet
      scrimTap={{ chromeID: 'local.subs.scrim', chromeLabel: '收起', onPress: onClose }}
      accessibilityLabel="字幕"
      header={
        <SheetHeader title="字幕" close={{ chromeID: 'local.subs.close', onPress: onClose }} />
      }
    >
      <ScrollView style={{ maxHeight: Math.round(0.7 * height) }}>
        <View style={styles.title}>
          <TaText raw wrap="ellipsis" style={{ ...typo.caption, family: 'jp', color: 'text3' }}>
            {title}
          </TaText>
        </View>
        <SheetCard>
          <FileRow name={chosen?.name ?? null} note={isGarbled ? LOCAL_TEXT.garbled : undefined} />
          <ChangeRow tap={{ onPress: () => void pickSubtitlesFor(itemKey) }} />
        </SheetCard>
        {chosen && (
          <>
            <Section title={LOCAL_TEXT.timing} value={offsetLabel(chosen.offsetMs)} />
            <View style={styles.nudges}>
              <Nudge label={LOCAL_TEXT.earlier} onPress={() => nudgeSubtitles(db, itemKey, -1)} />
              <Nudge label={LOCAL_TEXT.later} onPress={() => nudgeSubtitles(db, itemKey, 1)} />
            </View>
            <Section title={LOCAL_TEXT.encoding} />
            <SheetCard label={LOCAL_TEXT.encoding}>
              {[undefined, ...ENCODINGS].map((encoding, i) => (
                <ChoiceRow
                  key={encoding ?? 'auto'}
                  group={LOCAL_TEXT.encoding}
                  label={encoding ? ENCODING_LABELS[encoding] : LOCAL_TEXT.auto}
                  isFirst={i === 0}
                  isChosen={encoding === chosen.encoding}
                  onPress={() => setSubtitleEncoding(db, itemKey, encoding)}
                />
              ))}
            </SheetCard>
          </>
        )}
      </ScrollView>
    </BottomSheet>
  )
}

const Section = ({ title, value }: { title: string; value?: string }) => (
  <View style={styles.section}>
    <TaText style={{ ...typo.caption, color: 'text3' }}>{title}</TaText>
    {value && <TaText style={{ ...typo.caption, color: 'text2' }}>{value}</TaText>}
  </View>
)

const Nudge = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Button flex variant="outline" height={36} label={label} tap={{ onPress }} />
)

const styles = StyleSheet.create({
  title: { marginHorizontal: 20, marginBottom: 12 },
  section: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginTop: 16,
    marginHorizontal: 20,
    marginBottom: 8,
  },
  nudges: { flexDirection: 'row', gap: 12, marginHorizontal: 16 },
})
