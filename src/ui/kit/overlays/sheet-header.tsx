import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import type { ChromeTapProps } from '@/nav/tap'
import { IconButton } from '../top-bar'

type Props = {
  title: string
  close: Pick<ChromeTapProps, 'chromeID' | 'onPress'>
}

/** Heads a sheet with its title and the button that closes it. */
export const SheetHeader = ({ title, close }: Props) => (
  <View style={styles.header}>
    <TaText style={{ family: 'cn', size: 18, weight: 700, lineHeight: 'normal', color: 'text' }}>
      {title}
    </TaText>
    <IconButton icon="close" size={18} color="text2" tap={{ ...close, chromeLabel: '关闭' }} />
  </View>
)

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: 20,
    paddingRight: 8,
  },
})
