import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { layout } from '@/design/tokens'
import { TopBar } from './top-bar'

type Props = { title: string; left?: ReactNode; right?: ReactNode }

/** The top of a page that has risen over the others. */
export const ModalTop = ({ title, left, right }: Props) => (
  <View>
    <TopBar left={left} right={right} />
    <View style={[styles.title, { paddingHorizontal: right ? 92 : 52 }]}>
      <View style={styles.cut}>
        <TaText
          heading={1}
          wrap="ellipsis"
          style={{ family: 'cn', size: 16, weight: 700, lineHeight: 'normal', color: 'text' }}
        >
          {title}
        </TaText>
      </View>
    </View>
  </View>
)

const styles = StyleSheet.create({
  title: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: layout.topBar,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  cut: { maxWidth: '100%' },
})
