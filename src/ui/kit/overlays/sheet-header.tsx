import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import type { TapProps } from '@/nav/tap'
import { HelpButton } from '../help-button'
import { Shrink } from '../shrink'
import { IconButton } from '../top-bar'

type Props = {
  title: string
  /** Explains what the sheet is for. */
  help?: string
  close: TapProps
}

/** A sheet's title and its close button. */
export const SheetHeader = ({ title, help, close }: Props) => (
  <View style={styles.header}>
    <View style={styles.title}>
      <Shrink>
        <TaText heading={1} style={{ family: 'cn', size: 18, weight: 700, color: 'text' }}>
          {title}
        </TaText>
      </Shrink>
      {help && <HelpButton tip={help} tap={{ label: `${title}的说明` }} />}
    </View>
    <IconButton
      icon="close"
      size={18}
      color="text2"
      tap={'chromeID' in close ? { ...close, chromeLabel: '关闭' } : close}
    />
  </View>
)

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', gap: 6, flexShrink: 1 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: 20,
    paddingRight: 8,
  },
})
