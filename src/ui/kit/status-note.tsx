import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { RetryButton } from './buttons'

type Props = { text: string; detail?: string; onRetry?: () => void }

/** A note shown instead of content that is loading, missing or couldn't be loaded. */
export const StatusNote = ({ text, detail, onRetry }: Props) => (
  <View aria-live="polite" style={styles.note}>
    <TaText
      align="center"
      style={{ family: 'cn', size: 14, weight: 400, lineHeight: 1.5, color: 'text2' }}
    >
      {text}
    </TaText>
    {detail !== undefined && (
      <TaText
        align="center"
        style={{ family: 'cn', size: 12, weight: 400, lineHeight: 1.5, color: 'text3' }}
      >
        {detail}
      </TaText>
    )}
    {onRetry && (
      <View style={styles.retry}>
        <RetryButton onRetry={onRetry} />
      </View>
    )}
  </View>
)

const styles = StyleSheet.create({
  note: { alignItems: 'center', gap: 4, paddingVertical: 40, paddingHorizontal: 32 },
  retry: { marginTop: 12 },
})
