import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { go } from '@/nav/navigate-ops'
import { Button } from '../kit/buttons'

const TEXT = {
  episode: '这一集不在了',
  source: '这个订阅源不在了',
} as const

/** On a page whose subject is not in the library, or no longer. */
export const Gone = ({ what }: { what: keyof typeof TEXT }) => (
  <View testID="gone" style={styles.note}>
    <TaText align="center" style={{ ...typo.sheetTitle, color: 'text' }}>
      {TEXT[what]}
    </TaText>
    <TaText align="center" style={{ ...typo.zhLine, color: 'text2' }}>
      可能已经退订，或者在别的设备上删掉了。搜一搜，也许还能找到它。
    </TaText>
    <View style={styles.action}>
      <Button
        label="搜索"
        icon="search"
        height={40}
        variant="outline"
        tap={{ labelOverride: '搜索', onPress: () => go('H04') }}
      />
    </View>
  </View>
)

const styles = StyleSheet.create({
  note: { alignItems: 'center', gap: 12, marginTop: 120, marginHorizontal: 32 },
  action: { marginTop: 8 },
})
