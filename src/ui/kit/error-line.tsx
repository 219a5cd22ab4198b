import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'

/** An error message below a field, which screen readers announce. */
export const ErrorLine = ({ text }: { text?: string | null }) => (
  <View aria-live="polite">
    {text ? (
      <View style={styles.line}>
        <TaText style={{ ...typo.aside, color: 'text2' }}>{text}</TaText>
      </View>
    ) : null}
  </View>
)

const styles = StyleSheet.create({ line: { marginTop: 8, marginHorizontal: 4 } })
