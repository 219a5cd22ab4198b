import { useItem, useSource } from '@/core/db/live-queries'
import { type ContentTitleProps, useWindowTitle } from './window-title'

/** Sets the window's title to that of the current show, episode or article. */
export function ContentTitle({ route, isFocused, id }: ContentTitleProps): null {
  const item = useItem(route === 'source' ? null : id)
  const source = useSource(route === 'source' ? id : null)
  useWindowTitle(item?.title ?? source?.title, isFocused)
  return null
}
