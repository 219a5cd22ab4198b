import {
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import {
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native'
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

/** Where one is in a list whose rows are a text. */
type Reading = {
  /** The current row, where the text opens. It is drawn wherever it is. */
  row: number
  /** Of the letters, if the user can change it. */
  size?: number
  /** Scrolls the page at once. */
  moveBy: (by: number) => void
}

type Props<Row> = {
  rows: readonly Row[]
  keyOf: (row: Row, index: number) => string
  /** About how high a row is, or each of them. */
  rowHeight: number | readonly number[]
  renderRow: (row: Row, index: number) => ReactNode
  /** Keeps what is being read in its place, however much higher or lower the rows around it get. */
  reading?: Reading
  /** Whether a row is drawn wherever it is. */
  isKept?: (row: Row, index: number) => boolean
}

/** Each time the list has moved on by so much, it draws other rows. */
const STEP = 400
/** So far above and below the window, rows are drawn. */
const NEAR = 1500
/** A scroll has come to rest after this long. */
const REST_MS = 200

/** Draws the rows near the window. In place of the others lies as much room as they take. */
export function LongRows<Row>(props: Props<Row>) {
  const { rows, keyOf, rowHeight, renderRow, reading, isKept } = props
  const isFrozen = useFrozen()
  const lists = useContext(Lists)
  const { width: windowWidth, height: windowHeight } = useWindowDimensions()
  const box = useRef<View>(null)
  /** How much of the list is above the window. */
  const past = useRef(0)
  /** Of the rows that were drawn. */
  const [heights] = useState(() => new Map<string, number>())
  /**
   * The rows before this one stand in a box of that height, at its bottom. So they grow upwards,
   * and the others downwards.
   */
  const [start, setStart] = useState(() => startAt(reading?.row ?? 0, topOf(reading?.row ?? 0)))
  /** How many steps of the list are above the window. */
  const [steps, setSteps] = useState(0)
  /** Grows once the page has opened, which takes less time so. */
  const [reach, setReach] = useState(0)
  /** The row with the keyboard's focus, which would be lost with it. */
  const [focused, setFocused] = useState(Number.NaN)

  function heightOf(row: number): number {
    const about = typeof rowHeight === 'number' ? rowHeight : rowHeight[row]!
    return heights.get(keyOf(rows[row]!, row)) ?? about
  }
  /** Of the rows before this one. */
  function topOf(row: number): number {
    let top = 0
    for (let i = 0; i < Math.min(row, rows.length); i++) top += heightOf(i)
    return top
  }
  /** Near the top, there is nothing to hold. */
  function startAt(row: number, top: number) {
    return top < windowHeight ? { row: 0, top: 0, movedBy: 0 } : { row, top, movedBy: 0 }
  }

  /** Gives the box the height of its rows, before the user has scrolled up to its top. */
  const fitBox = useEffectEvent((isAtRest: boolean) => {
    if (start.top < past.current + windowHeight) return
    const top = topOf(start.row)
    if (Math.abs(top - start.top) < 1) return
    // Who gets there in one go would see a gap, or rows that lie over the title.
    const isTopInSight = past.current < Math.max(0, start.top - top)
    const hasOpened = reach > 0
    if (!isAtRest && !(hasOpened && isTopInSight)) return
    setStart({ ...start, top, movedBy: isAtRest ? top - start.top : 0 })
  })
  const moveBy = useEffectEvent((by: number) => reading?.moveBy(by))
  useLayoutEffect(() => {
    if (start.movedBy !== 0) moveBy(start.movedBy)
  }, [start])

  useLayoutEffect(() => {
    let rest: ReturnType<typeof setTimeout>
    function look(): void {
      box.current?.measureInWindow((_x, y, width, height) => {
        // A hidden page has no width.
        if (width === 0) return
        past.current = -y
        const above = Math.min(Math.max(-y, -windowHeight - NEAR), height + NEAR)
        setSteps(Math.floor(above / STEP))
        fitBox(false)
        clearTimeout(rest)
        rest = setTimeout(fitBox, REST_MS, true)
      })
    }
    look()
    lists.add(look)
    return () => {
      clearTimeout(rest)
      lists.delete(look)
    }
  }, [lists, windowHeight])

  useEffect(() => {
    const opened = setTimeout(() => setReach(NEAR), REST_MS)
    return () => clearTimeout(opened)
  }, [])

  /** For rows that all take other heights. */
  const startAtWindow = useEffectEvent(() => {
    if (!reading) return
    let row = 0
    let top = start.top - topOf(start.row)
    for (; row < rows.length && top < past.current; row++) top += heightOf(row)
    heights.clear()
    setStart(startAt(row, top))
  })
  const brokenBy = `${windowWidth} ${reading?.size}`
  const lastBrokenBy = useRef(brokenBy)
  useLayoutEffect(() => {
    if (brokenBy !== lastBrokenBy.current) startAtWindow()
    lastBrokenBy.current = brokenBy
  }, [brokenBy])

  const from = steps * STEP - reach
  const to = (steps + 1) * STEP + windowHeight + reach
  const before: ReactNode[] = []
  const after: ReactNode[] = []
  let drawn = before
  let top = start.top - topOf(start.row)
  let room = 0
  function leaveRoom(key: string): void {
    // The box has its own room above the first row in it.
    const isNeeded = room > 0 && (drawn === after || before.length > 0)
    if (isNeeded) drawn.push(<View key={`above ${key}`} style={{ height: room }} />)
    room = 0
  }
  rows.forEach((row, index) => {
    if (index === start.row) {
      leaveRoom('the start')
      drawn = after
    }
    const key = keyOf(row, index)
    const height = heightOf(index)
    const isNear = top < to && top + height > from
    top += height
    // The keyboard goes on to the row before or after.
    const hasFocusNear = Math.abs(index - focused) <= 1
    const isDrawn =
      isNear || isFrozen || hasFocusNear || index === reading?.row || isKept?.(row, index)
    if (!isDrawn) {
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
      {start.row > 0 && <View style={[styles.before, { height: start.top }]}>{before}</View>}
      {after}
    </View>
  )
}

const styles = StyleSheet.create({
  before: { justifyContent: 'flex-end' },
})
