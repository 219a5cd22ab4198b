import { type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { layout } from '@/design/tokens'
import { Shrink } from './shrink'
import { BarEnd, TopBar } from './top-bar'

type Props = {
  title: string
  left?: ReactNode
  /** A button with a label. */
  right?: ReactNode
}

/** The top bar of a modal page. The title is centred, as far as the buttons allow. */
export function ModalTop({ title, left, right }: Props) {
  const [leftWidth, setLeftWidth] = useState(0)
  const [rightWidth, setRightWidth] = useState(0)
  const flexBasis = Math.max(leftWidth, rightWidth)
  return (
    <View>
      <TopBar
        left={<Measured onWidth={setLeftWidth}>{left}</Measured>}
        right={<Measured onWidth={setRightWidth}>{right && <BarEnd>{right}</BarEnd>}</Measured>}
      />
      <View style={styles.title}>
        <View style={[styles.side, { flexBasis, minWidth: leftWidth }]} />
        <Shrink>
          <TaText
            heading={1}
            wrap="ellipsis"
            style={{ family: 'cn', size: 16, weight: 700, color: 'text' }}
          >
            {title}
          </TaText>
        </Shrink>
        <View style={[styles.side, { flexBasis, minWidth: rightWidth }]} />
      </View>
    </View>
  )
}

type MeasuredProps = { onWidth: (width: number) => void; children: ReactNode }

const Measured = ({ onWidth, children }: MeasuredProps) => (
  <View onLayout={({ nativeEvent }) => onWidth(nativeEvent.layout.width)}>{children}</View>
)

const styles = StyleSheet.create({
  title: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: layout.topBar,
    paddingHorizontal: 8,
    pointerEvents: 'none',
  },
  // Shrinks before the title does.
  side: { flexGrow: 1, flexShrink: 1e6 },
})
