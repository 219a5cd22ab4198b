import { StyleSheet } from 'react-native'
import { NoticeCard } from '@/ui/kit/overlays/notice-card'

/** Shown instead of the rows of an empty book. */
export const NothingSaved = () => (
  <NoticeCard layout="empty" icon="saved" title="还没有收藏" style={styles.card} />
)

const styles = StyleSheet.create({
  card: { marginTop: 96 },
})
