import { useEffect, useMemo, useState } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { useNamedGroup } from '@/ui/kit/named-group'
import { LiveCard } from './cells'
import { inColumns } from './columns'
import { type FeedProps, useFeedFrame } from './feed-frame'

const SIDE = 5
const GAP = 6

/** Each time the page has moved on by so much, it looks again which cards are near. */
const STEP = 400
/** So far above and below what is in view, cards are drawn. */
const NEAR = 1000

type Props = FeedProps & {
  columns: number
  /** How wide a card is. */
  w: number
}

/** The feed in columns, each as long as its cards. In place of cards far from view lie empty boxes. */
export function FeedColumns({ cards, columns: count, w, note, ...props }: Props) {
  const { reading } = props
  const { header, frame, noteScroll } = useFeedFrame(props, SIDE)
  const columns = useMemo(() => inColumns(cards, count, w), [cards, count, w])
  const [step, setStep] = useState(0)
  const from = step * STEP
  const to = from + STEP + useWindowDimensions().height

  // Of the cards that were drawn, by width and key.
  const [heights] = useState(() => new Map<string, number>())
  const placed = columns.map(column => {
    let bottom = 0
    return column.map(place => {
      const id = `${w} ${place.card.key}`
      const height = heights.get(id) ?? place.height
      const top = bottom
      bottom += height + GAP
      const isWithin = (room: number) => top < to + room && bottom > from - room
      return { ...place, id, height, isSeen: isWithin(0), isNear: isWithin(NEAR) }
    })
  })
  useEffect(() => {
    for (const { card, isSeen } of placed.flat()) if (isSeen) reading.current.seen.add(card.key)
  })

  return (
    <ScrollView
      {...frame}
      {...useNamedGroup('内容瀑布流')}
      onScroll={event => {
        noteScroll(event)
        setStep(Math.floor(Math.max(0, reading.current.y) / STEP))
      }}
    >
      {header}
      <View style={styles.columns}>
        {placed.map((column, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a column is nothing but its place
          <View key={index} style={{ width: w }}>
            {column.map(({ card, pos, id, height, isNear }) =>
              isNear ? (
                <View
                  key={card.key}
                  style={styles.cell}
                  onLayout={({ nativeEvent }) => {
                    const measured = nativeEvent.layout.height - GAP
                    // A hidden page has no height.
                    if (measured > 0) heights.set(id, measured)
                  }}
                >
                  <LiveCard card={card} pos={pos} w={w} />
                </View>
              ) : (
                <View key={card.key} style={{ height: height + GAP }} />
              ),
            )}
          </View>
        ))}
      </View>
      {note}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', justifyContent: 'space-evenly' },
  cell: { paddingBottom: GAP },
})
