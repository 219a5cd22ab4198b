import { useEffect } from 'react'
import { Platform } from 'react-native'

/** On a busy phone, a list hears so much later that it was scrolled. */
const LATE_MS = 1000

/**
 * In a browser, a list that was scrolled hears of that once more a moment later. A page that a tap
 * has hidden by then has no height, and would come back without rows, until it is scrolled again.
 */
export function useHiddenLists(): void {
  useEffect(() => (Platform.OS === 'web' ? watchLists() : undefined), [])
}

function watchLists(): () => void {
  const scrolledAt = new WeakMap<Element, number>()
  const misled = new WeakSet<Element>()
  const heights = new ResizeObserver(entries => {
    for (const { target: list } of entries) {
      const isHidden = list.clientHeight === 0
      if (isHidden && performance.now() - scrolledAt.get(list)! < LATE_MS) misled.add(list)
      // By the next frame its rows have been measured anew.
      if (!isHidden && misled.delete(list))
        requestAnimationFrame(() => list.dispatchEvent(new Event('scroll')))
    }
  })
  function onScroll({ target }: Event): void {
    if (!(target instanceof Element)) return
    if (!scrolledAt.has(target)) heights.observe(target)
    scrolledAt.set(target, performance.now())
  }
  document.addEventListener('scroll', onScroll, true)
  return () => {
    document.removeEventListener('scroll', onScroll, true)
    heights.disconnect()
  }
}
