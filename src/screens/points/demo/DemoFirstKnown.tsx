import { StyleSheet, View } from 'react-native'
import { Tap } from '@/nav/tap'
import type { PointsView } from '../points-view'

type Props = { view: PointsView; setKnown: (key: string, known: boolean) => void }

/** The step of the design from a video without known points to one with them. */
export function DemoFirstKnown({ view, setKnown }: Props) {
  const [first] = view.groups.flatMap(({ rows }) => rows.filter(({ known }) => !known))
  if (!first) return null
  return (
    <View aria-hidden style={styles.unseen}>
      <Tap ot={0} onPress={() => setKnown(first.key, true)} />
    </View>
  )
}

const styles = StyleSheet.create({ unseen: { height: 0 } })
