import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { pickSubtitlesFor } from '@/books/local/import-actions'
import { LOCAL_TEXT, offsetLabel } from '@/books/local/local-text'
import { useItemSubtitles } from '@/books/local/source-view'
import { nudgeSubtitles, setSubtitleEncoding } from '@/books/local/store'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { Tap } from '@/nav/tap'
import { ENCODING_LABELS, ENCODINGS, type Encoding } from '@/playback/subtitles/decode-text'
import { Button } from '@/ui/kit/buttons'
import { useNamedGroup } from '@/ui/kit/named-group'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { SheetHeader } from '@/ui/kit/overlays/sheet-header'

type Props = { itemKey: ItemKey; onClose: () => void }

/** The subtitle file of one of the user's own files: which, when and in what encoding. */
export function LocalSubsSheet({ itemKey, onClose }: Props) {
  const { title, chosen, isGarbled } = useItemSubtitles(itemKey)
  const { height } = useWindowDimensions()
  return (
    <BottomSheet
      scrimTap={{ chromeID: 'local.subs.scrim', chromeLabel: '收起', onPress: onClose }}
      accessibilityLabel="字幕"
      contentStyle={styles.sheet}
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
        <Card>
          <FileRow name={chosen?.name ?? null} isGarbled={isGarbled} />
          <Tap
            label={LOCAL_TEXT.changeSubs}
            onPress={() => void pickSubtitlesFor(itemKey)}
            style={styles.row}
          >
            <Icon name="folder" size={20} />
            <View style={styles.grow}>
              <TaText style={{ ...typo.body, size: 15, color: 'text' }}>
                {LOCAL_TEXT.changeSubs}
              </TaText>
            </View>
            <Icon name="chev" size={13} color="text3" />
          </Tap>
        </Card>
        {chosen && (
          <>
            <Section title={LOCAL_TEXT.timing} value={offsetLabel(chosen.offsetMs)} />
            <View style={styles.nudges}>
              <Nudge label={LOCAL_TEXT.earlier} onPress={() => nudgeSubtitles(db, itemKey, -1)} />
              <Nudge label={LOCAL_TEXT.later} onPress={() => nudgeSubtitles(db, itemKey, 1)} />
            </View>
            <Section title={LOCAL_TEXT.encoding} />
            <Card label={LOCAL_TEXT.encoding}>
              {[undefined, ...ENCODINGS].map(encoding => (
                <EncodingRow
                  key={encoding ?? 'auto'}
                  encoding={encoding}
                  isChosen={encoding === chosen.encoding}
                  onPress={() => setSubtitleEncoding(db, itemKey, encoding)}
                />
              ))}
            </Card>
          </>
        )}
      </ScrollView>
    </BottomSheet>
  )
}

function Card({ label, children }: { label?: string; children: ReactNode }) {
  const { c } = useTheme()
  return (
    <View
      {...useNamedGroup(label)}
      style={[styles.card, { backgroundColor: c.gutter, borderColor: c.line }]}
    >
      {children}
    </View>
  )
}

function FileRow({ name, isGarbled }: { name: string | null; isGarbled: boolean }) {
  const { c } = useTheme()
  const label = name === null ? LOCAL_TEXT.noSubs : `正在用：${name}`
  return (
    <View
      {...useNamedGroup(label)}
      style={[styles.row, styles.file, { borderBottomColor: c.divider }]}
    >
      <Icon name="captions" size={20} />
      <View style={styles.grow}>
        {name === null ? (
          <TaText style={{ ...typo.caption13, color: 'text3' }}>{LOCAL_TEXT.noSubs}</TaText>
        ) : (
          <TaText raw style={{ ...typo.caption13, family: 'mono', color: 'text' }}>
            {name}
          </TaText>
        )}
        {isGarbled && (
          <TaText style={{ ...typo.caption, color: 'text2' }}>{LOCAL_TEXT.garbled}</TaText>
        )}
      </View>
      {name !== null && <Icon name="check" size={18} />}
    </View>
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

type EncodingRowProps = {
  /** None stands for the one that fits best. */
  encoding: Encoding | undefined
  isChosen: boolean
  onPress: () => void
}

function EncodingRow({ encoding, isChosen, onPress }: EncodingRowProps) {
  const { c } = useTheme()
  const label = encoding ? ENCODING_LABELS[encoding] : LOCAL_TEXT.auto
  return (
    <Tap
      role="radio"
      checked={isChosen}
      label={`${LOCAL_TEXT.encoding}：${label}`}
      onPress={onPress}
      style={[
        styles.row,
        styles.encoding,
        encoding && { borderTopWidth: 1, borderTopColor: c.divider },
      ]}
    >
      <View style={styles.grow}>
        <TaText style={{ ...typo.body, size: 15, color: 'text' }}>{label}</TaText>
      </View>
      {isChosen && <Icon name="check" size={18} />}
    </Tap>
  )
}

const styles = StyleSheet.create({
  sheet: { paddingBottom: 34 },
  title: { marginHorizontal: 20, marginBottom: 12 },
  card: { marginHorizontal: 16, borderWidth: 1, borderRadius: 12, overflow: 'hidden' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 14,
  },
  file: { minHeight: 56, paddingVertical: 8, borderBottomWidth: 1 },
  encoding: { minHeight: 44 },
  grow: { flex: 1, minWidth: 0, gap: 2 },
  section: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginTop: 16,
    marginHorizontal: 20,
    marginBottom: 8,
  },
  nudges: { flexDirection: 'row', gap: 12, marginHorizontal: 16 },
})
