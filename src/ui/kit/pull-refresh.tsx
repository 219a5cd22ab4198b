import { RefreshControl, type RefreshControlProps } from 'react-native'
import { useTheme } from '@/design/theme'

/** For a page's `refreshControl`: pulled down at its top, it loads anew. */
export function PullRefresh(props: RefreshControlProps) {
  const { c } = useTheme()
  return <RefreshControl {...props} tintColor={c.text3} colors={[c.text3]} />
}
