import { useCallback, useState } from 'react'
import type { View } from 'react-native'
import { type Anchor, type MoreItem, measureAnchor } from './more-menu'

/** The content of a menu, and the view that opened it. */
export type MenuOf = { title?: string; items: readonly MoreItem[]; view: View | null }

/** Manages a menu that opens at once, and moves beside its view once that is measured. */
export function useMenu() {
  const [menu, setMenu] = useState<(Omit<MenuOf, 'view'> & { anchor: Anchor | null }) | null>(null)
  const showMenu = useCallback(({ view, ...content }: MenuOf) => {
    const opened = { ...content, anchor: null }
    setMenu(opened)
    measureAnchor(view, anchor => setMenu(now => (now === opened ? { ...opened, anchor } : now)))
  }, [])
  const closeMenu = useCallback(() => setMenu(null), [])
  return { menu, showMenu, closeMenu }
}
