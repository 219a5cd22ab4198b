import { StyleSheet, View } from 'react-native'
import { BaselineRow } from '@/design/text/BaselineRow'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { Grow, RowShell } from '@/ui/kit/list-rows'
import { type StoragePart, storageShares } from './storage-parts'

type BarProps = { total: string; caption: string; parts: readonly StoragePart[] }

/** The storage that the app uses, with a bar of its parts. */
export function StorageBar({ total, caption, parts }: BarProps) {
  const { c, color } = useTheme()
  const shares = storageShares(parts.map(({ bytes }) => bytes))
  return (
    <View style={styles.usage}>
      <BaselineRow gap={8}>
        <TaText style={{ family: 'cn', size: 24, weight: 700, color: 'text' }}>{total}</TaText>
        <TaText style={{ ...typo.caption13, color: 'text2' }}>{caption}</TaText>
      </BaselineRow>
      <View testID="storage.bar" style={[styles.bar, { backgroundColor: c.line }]}>
        {parts.map(({ label, tone }, index) => (
          <View
            key={label}
            testID="storage.seg"
            style={[styles.segment, { width: `${shares[index]!}%`, backgroundColor: color(tone) }]}
          />
        ))}
      </View>
    </View>
  )
}

export function StorageLegendRow({ part, divider }: { part: StoragePart; divider?: boolean }) {
  const { color } = useTheme()
  return (
    <RowShell divider={divider} style={styles.row}>
      <View style={[styles.dot, { backgroundColor: color(part.tone) }]} />
      <Grow>
        <TaText style={{ ...typo.body, color: 'text' }}>{part.label}</TaText>
      </Grow>
      <TaText wrap="nowrap" style={{ ...typo.num12, size: 14, color: 'text2' }}>
        {part.value}
      </TaText>
    </RowShell>
  )
}

const styles = StyleSheet.create({
  usage: { gap: 12, marginTop: 24, marginHorizontal: layout.titleX },
  bar: { flexDirection: 'row', gap: 2, height: 8, borderRadius: 4, overflow: 'hidden' },
  segment: { flexShrink: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 16,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
})
