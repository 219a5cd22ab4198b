import {
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { ScrollView, type ScrollViewProps, useWindowDimensions, View } from 'react-native'
import { useFrozen } from '@/core/state/frozen'

// Long lists in a page that holds more than them. In browsers, a `FlatList` within another one
// doesn't know where it is, and shows nothing.

/** Has the lists of a page look where they are. */
const Lists = createContext(new Set<() => void>())

/** A page that scrolls, with any number of `LongRows` in it. */
export function RowScroller(props: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  const { onScroll, onContentSizeChange, ...rest } = props
  const [lists] = useState(() => new Set<() => void>())
  function lookAgain(): void {
    for (const look of lists) look()
  }
  return (
    <Lists value={lists}>
      <ScrollView
        scrollEventThrottle={16}
        {...rest}
        onScroll={event => {
          // Browsers tell of a scroll once more when the page may be hidden, and without a height.
          if (event.nativeEvent.layoutMeasurement.height === 0) return
          onScroll?.(event)
          lookAgain()
        }}
        onContentSizeChange={(width, height) => {
          onContentSizeChange?.(width, height)
          lookAgain()
        }}
      />
    </Lists>
  )
}

type Props<Row> = {
  rows: readonly Row[]
  keyOf: (row: Row, index: number) => string
  /** About how high a row is. */
  rowHeight: number
  renderRow: (row: Row, index: number) => ReactNode
}

/** Each time the list has moved on by so much, it draws other rows. */
const STEP = 400
/** So far above and below the window, rows are drawn. */
const NEAR = 1500

/** Draws the rows near the window. In place of the others lies as much room as they take. */
export function LongRows<Row>({ rows, keyOf, rowHeight, renderRow }: Props<Row>) {
  const isFrozen = useFrozen()
  const lists = useContext(Lists)
  const { height: windowHeight } = useWindowDimensions()
  const box = useRef<View>(null)
  /** Of the rows that were drawn. */
  const [heights] = useState(() => new Map<string, number>())
  /** How many steps of the list are above the window. */
  const [steps, setSteps] = useState(0)
  /** The row with the keyboard's focus, which would be lost with it. */
  const [focused, setFocused] = useState(Number.NaN)

  useLayoutEffect(() => {
    function look(): void {
      box.current?.measureInWindow((_x, y, width, height) => {
        const above = Math.min(Math.max(-y, -windowHeight - NEAR), height + NEAR)
        // A hidden page has no width.
        if (width > 0) setSteps(Math.floor(above / STEP))
      })
    }
    look()
    lists.add(look)
    return () => {
      lists.delete(look)
    }
  }, [lists, windowHeight])

  const from = steps * STEP - NEAR
  const to = (steps + 1) * STEP + windowHeight + NEAR
  const drawn: ReactNode[] = []
  let top = 0
  let room = 0
  function leaveRoom(key: string): void {
    if (room > 0) drawn.push(<View key={`above ${key}`} style={{ height: room }} />)
    room = 0
  }
  rows.forEach((row, index) => {
    const key = keyOf(row, index)
    const height = heights.get(key) ?? rowHeight
    const isNear = top < to && top + height > from
    top += height
    // The keyboard goes on to the row before or after.
    if (!isNear && !isFrozen && !(Math.abs(index - focused) <= 1)) {
      room += height
      return
    }
    leaveRoom(key)
    drawn.push(
      <View
        key={key}
        onFocus={() => setFocused(index)}
        onLayout={({ nativeEvent }) => {
          if (nativeEvent.layout.height > 0) heights.set(key, nativeEvent.layout.height)
        }}
      >
        {renderRow(row, index)}
      </View>,
    )
  })
  leaveRoom('the end')
  return (
    <View ref={box} collapsable={false}>
      {drawn}
    </View>
  )
}

type TextPartProps = {
  /** The same as long as the part takes the same room in the same window. */
  content: object
  /** Is drawn wherever it is. */
  isKept: boolean
  children: () => ReactNode
}

/**
 * A part of a long text that must not move under its reader. It is drawn once, and then leaves just
 * the room that it took while it is far from the window.
 */
export function TextPart({ content, isKept, children }: TextPartProps) {
  const isFrozen = useFrozen()
  const lists = useContext(Lists)
  const { width: windowWidth, height: windowHeight } = useWindowDimensions()
  const box = useRef<View>(null)
  /** Null near the window. */
  const [room, setRoom] = useState<{ of: object; in: number; height: number } | null>(null)
  const [hasFocus, setHasFocus] = useState(false)

  useLayoutEffect(() => {
    function look(): void {
      box.current?.measureInWindow((_x, y, width, height) => {
        // A hidden page has no width.
        if (width === 0) return
        const isNear = y < windowHeight + NEAR && y + height > -NEAR
        setRoom(last => {
          if (isNear || isKept) return null
          const isSame = last?.of === content && last.in === windowWidth
          return isSame ? last : { of: content, in: windowWidth, height }
        })
      })
    }
    look()
    lists.add(look)
    return () => {
      lists.delete(look)
    }
  }, [lists, content, isKept, windowWidth, windowHeight])

  const isDrawn = isKept || hasFocus || isFrozen
  const left = !isDrawn && room?.of === content && room.in === windowWidth ? room : null
  return (
    <View
      ref={box}
      collapsable={false}
      onFocus={() => setHasFocus(true)}
      onBlur={() => setHasFocus(false)}
      style={left && { height: left.height }}
    >
      {!left && children()}
    </View>
  )
}
