import { StyleSheet, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { type ColorToken, useTheme } from '@/design/theme'
import type { KanaCell } from '@/study/typing/kana-guide'

type TableProps = {
  cols: number
  cells: readonly KanaCell[]
  isHighlighted?(kana: string): boolean
}

/** A table of letters and the keys that type them. */
export function KeyTable({ cols, cells, isHighlighted = () => false }: TableProps) {
  return (
    <View style={styles.table}>
      {cells.map((cell, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: empty cells are all the same
        <View key={index} style={[styles.slot, { width: `${100 / cols}%` }]}>
          {cell.kana !== '' && (
            <Cell {...cell} isStacked={cols > 3} isHighlighted={isHighlighted(cell.kana)} />
          )}
        </View>
      ))}
    </View>
  )
}

type CellProps = KanaCell & { isStacked: boolean; isHighlighted: boolean }

function Cell({ kana, keys, isStacked, isHighlighted }: CellProps) {
  const { c } = useTheme()
  const color = (usual: ColorToken): ColorToken => (isHighlighted ? 'onPrimary' : usual)
  return (
    <View
      accessible
      aria-label={useAccessibilityLabel(`${kana} 按 ${keys}`)}
      style={[
        isStacked ? styles.stacked : styles.sideBySide,
        { backgroundColor: isHighlighted ? c.primary : c.panel },
      ]}
    >
      <TaText
        raw
        wrap="nowrap"
        style={{ family: 'jp', size: isStacked ? 18 : 17, weight: 600, color: color('text') }}
      >
        {kana}
      </TaText>
      <TaText
        wrap="nowrap"
        style={{ family: 'mono', size: 12, weight: 400, color: color('text2') }}
      >
        {keys}
      </TaText>
    </View>
  )
}

const CELL_GAP = 6

const styles = StyleSheet.create({
  table: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: CELL_GAP,
    marginHorizontal: -CELL_GAP / 2,
  },
  slot: { paddingHorizontal: CELL_GAP / 2 },
  stacked: { alignItems: 'center', justifyContent: 'center', gap: 2, height: 54, borderRadius: 10 },
  sideBySide: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    height: 48,
    borderRadius: 10,
  },
})
