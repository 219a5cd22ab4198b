import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { ScreenCode } from '@/nav/codes'
import { RetryButton } from '@/ui/kit/buttons'
import { PageHeader } from '@/ui/pages/headers/PageHeader'
import { Skeleton, type SkeletonLine } from '@/ui/pages/headers/Skeleton'
import { MissingPage } from '@/ui/pages/missing'

const LINES: readonly SkeletonLine[] = [
  { h: 14, w: '92%', tone: 'line' },
  { h: 14, w: '84%', tone: 'line' },
  { h: 14, w: '96%', tone: 'line' },
  { h: 14, w: '60%', tone: 'divider' },
]

type Props = {
  requested: ScreenCode | null
  /** Set while the text is being fetched. */
  loading?: { title: string; sourceTitle?: string }
  onRetry?: () => void
}

/** Shown while an article is loading, or if it is unavailable. */
export function Missing({ requested, loading, onRetry }: Props) {
  return (
    <MissingPage code={requested ?? 'H53'} requested={requested}>
      {loading && (
        <>
          {loading.title !== '' && (
            <>
              <PageHeader
                variant="article"
                title={loading.title}
                meta={loading.sourceTitle ?? ''}
              />
              <View style={styles.skeleton}>
                <Skeleton lines={LINES} accessibilityLabel={FETCHING} />
              </View>
            </>
          )}
          <Note text={FETCHING} />
        </>
      )}
      {onRetry && (
        <View style={styles.failure}>
          <Note text="文章没打开" />
          <RetryButton onRetry={onRetry} />
        </View>
      )}
    </MissingPage>
  )
}

const FETCHING = '取全文中'

const Note = ({ text }: { text: string }) => (
  <View style={styles.note}>
    <TaText align="center" style={{ ...typo.caption13, color: 'text3' }}>
      {text}
    </TaText>
  </View>
)

const styles = StyleSheet.create({
  skeleton: { marginTop: 8 },
  note: { marginTop: 16 },
  failure: { alignItems: 'center', gap: 16, marginTop: 64 },
})
