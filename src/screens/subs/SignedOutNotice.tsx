import { StyleSheet } from 'react-native'
import { Button } from '@/ui/kit/buttons'
import { NoticeCard } from '@/ui/kit/overlays/notice-card'

/** Explains why the list isn't updated. */
export const SignedOutNotice = () => (
  <NoticeCard
    layout="row"
    icon="signedOut"
    iconSize={20}
    title="登录后才会更新"
    accessibilityLabel="退出登录了"
    action={<Button variant="primary" height={34} weight={600} label="登录" tap={{ k: 'login' }} />}
    style={styles.card}
  />
)

const styles = StyleSheet.create({ card: { marginHorizontal: 16, marginBottom: 12 } })
