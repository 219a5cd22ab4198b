import { RefreshControl, type RefreshControlProps } from 'react-native'
import { useTheme } from '@/design/theme'

/** A page's `refreshControl`: pulling down at the top reloads it. */
export function PullRefresh(props: RefreshControlProps) {
  const { c } = useTheme()
  return <RefreshControl {...props} tintColor={c.text3} colors={[c.text3]} />
}
