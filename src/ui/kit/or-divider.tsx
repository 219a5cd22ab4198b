import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'

/** Separates two alternatives, such as ways to sign in. */
export function OrDivider({ label }: { label: string }) {
  const { c } = useTheme()
  const rule = <View style={[styles.rule, { backgroundColor: c.divider }]} />
  return (
    <View style={styles.row}>
      {rule}
      <TaText wrap="nowrap" style={{ family: 'cn', size: 13, weight: 400, color: 'text3' }}>
        {label}
      </TaText>
      {rule}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  rule: { flex: 1, height: 1 },
})
