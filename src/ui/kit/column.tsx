import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { ROUTE_OF, type RouteName } from '@/nav/codes'
import { usePageCodeOptional } from '@/nav/page-code'
import { useIsLowWindow } from './low-window'

// In a wide window, what a page shows stands in a column in the middle.

/** Windows from here on are wide. */
const WIDE = 700

export const COLUMN = { usual: 560, lists: 760, feed: 1120 }

const LISTS = new Set<RouteName>([
  'today',
  'subs',
  'saved',
  'search',
  'source',
  'episode',
  'points',
  'article',
])

/**
 * What the phone itself takes from each side of the window. Held sideways, it has its buttons on one
 * side and mostly its camera on the other.
 */
export function useCoveredSide(): number {
  const { left, right } = useSafeAreaInsets()
  return Math.max(left, right)
}

/** What a column of that width leaves free on each side of the window. */
export function useColumnSide(width = COLUMN.usual): number {
  const window = useWindowDimensions()
  const covered = useCoveredSide()
  // Phones held sideways have their own player.
  if (useIsLowWindow() || window.width < WIDE) return covered
  return Math.max(covered, Math.floor((window.width - width) / 2))
}

/** The same for the column of the page around. */
export function usePageSide(): number {
  const code = usePageCodeOptional()?.code
  return useColumnSide(code && LISTS.has(ROUTE_OF[code]) ? COLUMN.lists : COLUMN.usual)
}

/** How far the sides of the window are from what is around. */
export const SideAround = createContext(0)

/** The width of the column around. */
export const useColumnWidth = (): number => useWindowDimensions().width - 2 * useContext(SideAround)

/** Lets something in a column reach from one side of the window to the other. */
export function useWindowWide(): ViewStyle {
  const side = useContext(SideAround)
  return { left: -side, right: -side }
}

/** The same for a ground, on which all else stays in the column. */
export function useWideGround(padding = 0): ViewStyle {
  const side = useContext(SideAround)
  return { left: -side, right: -side, paddingHorizontal: side + padding }
}

/** The same for a view that scrolls, which would cut off the shadows of its content. */
export function useWideScroller(): { wide: ViewStyle; content: ViewStyle } {
  const side = useContext(SideAround)
  return useMemo(
    () => ({ wide: { marginHorizontal: -side }, content: { paddingHorizontal: side } }),
    [side],
  )
}

/** How far from the sides of what is around a column of the usual width begins. */
export const useSideWithin = (): number => Math.max(0, useColumnSide() - useContext(SideAround))

/** Holds what lies over a page, so far from the sides of the window. */
export const OverColumn = ({ side, children }: { side: number; children: ReactNode }) => (
  <SideAround value={side}>
    <View style={[styles.over, { left: side, right: side }]}>{children}</View>
  </SideAround>
)

const styles = StyleSheet.create({
  over: { position: 'absolute', top: 0, bottom: 0, pointerEvents: 'box-none' },
})
