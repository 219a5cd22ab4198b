import { useItem, useSource } from '@/core/db/live-queries'
import { contentTitle, useWindowTitle } from './window-title'

contentTitle.bring(function ContentTitle({ route, isFocused, id }) {
  const item = useItem(route === 'source' ? null : id)
  const source = useSource(route === 'source' ? id : null)
  useWindowTitle(item?.title ?? source?.title, isFocused)
  return null
})
