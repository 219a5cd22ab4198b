import { StyleSheet } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { Grow, RowShell } from '../kit/list-rows'

type Props = { icon: IconName; label: string; tap: ControlTapProps; divider?: boolean }

/** A row that links to another page. */
export const LinkRow = ({ icon, label, tap, divider }: Props) => (
  <RowShell divider={divider}>
    <Tap {...tap} role="link" style={[styles.row, { minHeight: divider ? HEIGHT - 1 : HEIGHT }]}>
      <Icon name={icon} size={20} />
      <Grow>
        <TaText style={{ family: 'cn', size: 15, weight: 600, color: 'text' }}>{label}</TaText>
      </Grow>
      <Icon name="chev" size={14} color="text3" />
    </Tap>
  </RowShell>
)

/** Includes the divider. */
const HEIGHT = 56

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
})
