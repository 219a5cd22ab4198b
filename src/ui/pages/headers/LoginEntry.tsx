import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { needLogin, useAccessGate } from '@/core/gate/gate'
import { Button } from '../../kit/buttons'

/** Asks the user to sign in, above content that signed-in users see more of. */
export function LoginEntry({ style }: { style?: StyleProp<ViewStyle> }) {
  const gate = useAccessGate()
  if (!gate) return null
  return (
    <View testID="login.entry" style={[styles.row, style]}>
      <Button
        label={gate.button}
        height={32}
        variant="outline"
        weight={600}
        tap={{ onPress: () => needLogin() }}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
})
