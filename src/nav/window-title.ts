import { useEffect } from 'react'
import { Platform } from 'react-native'
import { useItem, useSource } from '@/core/db/live-queries'
import { usePageName, useSpoken } from '@/core/ui-lang/ui-lang'
import type { RouteName } from './codes'
import { usePageParams } from './page-params'

const IS_BROWSER = Platform.OS === 'web'
const APP = 'Tavolin'

/** The pages that aren't about one show or episode. */
const NAMES: Partial<Record<RouteName, string>> = {
  today: '首页',
  subs: '订阅',
  saved: '收藏',
  search: '搜索',
  settings: '设置',
  account: '账号',
  storage: '存储',
  add: '添加订阅',
  import: '导入结果',
  card: '做分享卡',
  'card-write': '写卡片',
  login: '登录',
  'login-code': '登录',
}

/** Names the browser's window after the page on show. */
export function useWindowTitle(route: RouteName, isFocused: boolean): void {
  const params = usePageParams<{ id: string }>()
  const id = IS_BROWSER ? params.id : null
  const own = useSpoken(usePageName(NAMES[route] ?? ''))
  const item = useItem(route === 'source' ? null : id)
  const source = useSource(route === 'source' ? id : null)
  const name = own || item?.title || source?.title
  useEffect(() => {
    if (IS_BROWSER && isFocused) document.title = name ? `${name} · ${APP}` : APP
  }, [name, isFocused])
}
