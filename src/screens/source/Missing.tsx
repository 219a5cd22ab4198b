import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { UNREACHABLE_HINT } from '@/core/net/unreachable-hosts'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import type { ScreenCode } from '@/nav/codes'
import { RetryButton } from '@/ui/kit/buttons'
import { Gone, MissingPage } from '@/ui/pages/missing'
import { asksToUnsubscribe } from './codes'

type Props = {
  requested: ScreenCode | null
  /** Null if there is no such source. */
  status?: 'loading' | 'failed' | 'unreachable' | null
  onRetry?: () => void
}

/** Shown while a source is loading, or if it is unavailable. */
export function Missing({ requested, status, onRetry }: Props) {
  // With the code of the question about unsubscribing, no control of this page would work.
  const code = requested && !asksToUnsubscribe(requested) ? requested : 'H03'
  return (
    <MissingPage code={code} requested={requested} backTap={{ k: 'back' }}>
      {!status && <Gone what="source" />}
      {status === 'loading' && <Loading />}
      {(status === 'failed' || status === 'unreachable') && (
        <View style={styles.failure}>
          <TaText align="center" style={{ family: 'cn', size: 14, weight: 400, color: 'text2' }}>
            {status === 'failed' ? '没拉到这档节目' : UNREACHABLE_HINT}
          </TaText>
          {onRetry && <RetryButton onRetry={onRetry} />}
        </View>
      )}
    </MissingPage>
  )
}

const Loading = () => (
  <ActivityIndicator
    aria-label={useAccessibilityLabel('正在加载')}
    color={useTheme().c.text2}
    style={styles.loading}
  />
)

const styles = StyleSheet.create({
  loading: { marginTop: 80 },
  failure: { alignItems: 'center', gap: 16, marginTop: 80, marginHorizontal: 32 },
})
