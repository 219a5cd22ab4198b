import { StyleSheet, View } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { Shrink } from '@/ui/kit/shrink'

export type MoreRow = {
  key: string
  icon: IconName
  label: string
  note?: string
  /** Opens another choice. */
  chevron?: boolean
  /** Greyed out: currently unavailable. */
  dim?: boolean
  tap: ControlTapProps
}

/** The menu for the item and its current line. */
export const PlayerMoreSheet = ({
  rows,
  onClose,
}: {
  rows: readonly MoreRow[]
  onClose: () => void
}) => (
  <BottomSheet variant="menu" accessibilityLabel="更多" scrimTap={{ onPress: onClose }}>
    {rows.map(({ key, ...row }, i) => (
      <Row key={key} {...row} isFirst={i === 0} />
    ))}
  </BottomSheet>
)

type RowProps = Omit<MoreRow, 'key'> & { isFirst: boolean }

function Row({ icon, label, note, chevron, dim, tap, isFirst }: RowProps) {
  const { c } = useTheme()
  const color = dim ? 'text2' : 'text'
  return (
    <Tap
      {...tap}
      label={label}
      style={[styles.row, !isFirst && { borderTopWidth: 1, borderTopColor: c.line }]}
    >
      <Icon name={icon} size={22} color={color} />
      <View style={styles.label}>
        <TaText wrap="ellipsis" style={{ ...typo.body, size: 16, color }}>
          {label}
        </TaText>
      </View>
      {note !== undefined && (
        <Shrink>
          <TaText wrap="ellipsis" style={{ ...typo.caption13, color: 'text3' }}>
            {note}
          </TaText>
        </Shrink>
      )}
      {chevron && <Icon name="chev" size={13} color="text3" />}
    </Tap>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 20,
  },
  label: { flex: 1, minWidth: 0 },
})
