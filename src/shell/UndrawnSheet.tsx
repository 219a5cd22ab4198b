import { StyleSheet, View } from 'react-native'
import { useUndrawn } from '@/core/state/notice'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { IconButton } from '@/ui/kit/top-bar'

/** Explains what a control would do if its feature were built. */
export function UndrawnSheet() {
  const { action, close } = useUndrawn()
  if (action === null) return null
  return (
    <BottomSheet
      testID="undrawn.sheet"
      scrimTap={{ chromeID: 'undrawn.backdrop', chromeLabel: '关闭', onPress: close }}
      below={24}
    >
      <View style={styles.note}>
        <TaText testID="undrawn.text" style={{ ...typo.zhLine, color: 'text' }}>
          {action}
        </TaText>
      </View>
      <View style={styles.close}>
        <IconButton
          icon="close"
          size={18}
          color="text2"
          tap={{ chromeID: 'undrawn.close', chromeLabel: '关闭', onPress: close }}
        />
      </View>
    </BottomSheet>
  )
}

const styles = StyleSheet.create({
  note: { marginTop: 20, marginLeft: 20, marginRight: 56 },
  close: { position: 'absolute', top: 4, right: 8 },
})
