import { useEffect, useRef, useState } from 'react'
import { ActivityIndicator, type RefreshControlProps, StyleSheet, View } from 'react-native'
import { useTheme } from '@/design/theme'

/** Distance in pixels that a finger has to pull for the page to refresh on release. */
const FAR_ENOUGH = 110
/** Wheels and trackpads don't report a release, so a pause counts as one. */
const WHEEL_PAUSE_MS = 200
const SPINNER_SIZE = 36

/** React Native's `RefreshControl` does nothing in browsers. `children` is the scroll view. */
export function PullRefresh({ refreshing, onRefresh, style, children }: RefreshControlProps) {
  const { c } = useTheme()
  const box = useRef<View>(null)
  const [pulled, setPulled] = useState(0)
  const latest = useRef(onRefresh)
  useEffect(() => {
    latest.current = onRefresh
  })
  useEffect(() => {
    const page = (box.current as unknown as HTMLElement).firstElementChild as HTMLElement
    return watchPulls(page, setPulled, () => latest.current?.())
  }, [])

  const share = refreshing ? 1 : Math.min(1, pulled / FAR_ENOUGH)
  const look = {
    backgroundColor: c.elevated,
    opacity: share,
    transform: [{ translateY: (share - 1) * SPINNER_SIZE }],
  }
  return (
    <View ref={box} style={style}>
      {children}
      {share > 0 && (
        <View testID="pull.spinner" style={[styles.spot, look]}>
          <ActivityIndicator
            size={20}
            color={c.text3}
            animating={refreshing}
            hidesWhenStopped={false}
          />
        </View>
      )}
    </View>
  )
}

/** Reports how far a page is pulled down beyond its top. */
function watchPulls(
  page: HTMLElement,
  onPull: (distance: number) => void,
  onRefresh: () => void,
): () => void {
  // Disables the browser's own pull-to-refresh, which reloads the page.
  page.style.overscrollBehaviorY = 'contain'
  const isAtTop = () => page.scrollTop <= 0
  const listening = new AbortController()
  const options = { passive: true, signal: listening.signal }

  let from: number | null = null
  let pulled = 0
  const pull = (distance: number) => {
    pulled = Math.max(0, distance)
    onPull(pulled)
  }
  const cancel = () => {
    from = null
    pull(0)
  }
  const letGo = () => {
    if (pulled >= FAR_ENOUGH) onRefresh()
    cancel()
  }
  page.addEventListener(
    'touchstart',
    ({ touches }) => {
      from = touches.length === 1 && isAtTop() ? touches[0]!.clientY : null
    },
    options,
  )
  page.addEventListener(
    'touchmove',
    ({ touches }) => {
      if (from === null) return
      if (isAtTop()) pull(touches[0]!.clientY - from)
      else cancel()
    },
    options,
  )
  page.addEventListener('touchend', letGo, options)
  page.addEventListener('touchcancel', cancel, options)

  let pause: ReturnType<typeof setTimeout> | undefined
  // Scrolling that only arrives at the top doesn't count as pulling.
  let startedAtTop = false
  page.addEventListener(
    'wheel',
    ({ deltaY }) => {
      if (pause === undefined) startedAtTop = isAtTop()
      clearTimeout(pause)
      pause = setTimeout(() => {
        pause = undefined
        letGo()
      }, WHEEL_PAUSE_MS)
      if (startedAtTop && isAtTop()) pull(pulled - deltaY)
    },
    options,
  )
  return () => {
    clearTimeout(pause)
    listening.abort()
  }
}

const styles = StyleSheet.create({
  spot: {
    position: 'absolute',
    top: 60,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: SPINNER_SIZE,
    height: SPINNER_SIZE,
    borderRadius: SPINNER_SIZE / 2,
    pointerEvents: 'none',
  },
})
