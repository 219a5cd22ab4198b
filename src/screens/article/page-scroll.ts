import type { RefObject } from 'react'
import type { ScrollView, View } from 'react-native'

/** React Native's types lack this function. */
type Scroller = ScrollView & { getInnerViewRef(): View | null }

/** Vertical extent of a view, measured from the top of the page's text. */
export type ScrollPosition = { top: number; height: number }

export type PageScroll = ReturnType<typeof createPageScroll>

/** Controls the scrolling of a page that both the user and the app move. */
export function createPageScroll() {
  const handle: RefObject<Scroller | null> = { current: null }
  let offset = 0
  /** Target of the app's last scroll, until the user scrolls away from it. */
  let target: number | null = null
  /** Sum of the corrections by `moveBy`, which the user doesn't notice. */
  let totalShift = 0
  function to(y: number, animated: boolean): void {
    target = Math.max(0, y)
    handle.current?.scrollTo({ y: target, animated })
  }
  return {
    handle,
    offset: () => offset,
    /** The offset at which a running scroll will end. */
    end: () => target ?? offset,
    /**
     * Measures a view within the text, which also works during a scroll. Null before the first
     * layout.
     */
    measure: (view: View | null) =>
      new Promise<ScrollPosition | null>(resolve => {
        const text = handle.current?.getInnerViewRef()
        if (!view || !text) return resolve(null)
        view.measureLayout(
          text,
          (_x, top, _width, height) => resolve(height > 0 ? { top, height } : null),
          () => resolve(null),
        )
        // Browsers answer at the next timer, and never if the view has been removed.
        setTimeout(resolve, 0, null)
      }),
    to,
    /** Compensates for content above that changed its height. A running scroll jumps to its end. */
    moveBy(by: number) {
      totalShift += by
      to((target ?? offset) + by, false)
    },
    totalShift: () => totalShift,
    /** Records a new offset. Returns whether the user scrolled. */
    record(y: number): boolean {
      // The app's own scroll only ever comes closer to its target. There is no event for its end
      // that works on all devices.
      if (target !== null && Math.abs(y - target) > Math.abs(offset - target)) target = null
      offset = y
      return target === null
    },
  }
}
