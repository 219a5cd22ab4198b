import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { HelpButton } from '@/ui/kit/help-button'

type Props = { icon: IconName; label: string; tip?: string; children: ReactNode }

/** A line of a settings sheet, with what it is about at its end. */
export const SheetRow = ({ icon, label, tip, children }: Props) => (
  <View style={styles.row}>
    <Icon name={icon} size={20} color="text2" />
    <View style={styles.label}>
      <TaText wrap="nowrap" style={{ ...typo.body, color: 'text' }}>
        {label}
      </TaText>
      {tip && <HelpButton tip={tip} tap={{ label: `${label}的说明` }} />}
    </View>
    {children}
  </View>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 52 },
  label: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
})
