import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useNamedGroup } from '@/ui/kit/named-group'

/** Replaces a line that the user should hear without reading it. */
export const NoSubtitles = () => (
  <View {...useNamedGroup('这一步无字幕')} style={styles.box}>
    <Icon name="noSubtitles" size={20} color="text3" />
    <TaText style={{ ...typo.caption13, color: 'text3' }}>无字幕</TaText>
  </View>
)

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', gap: 8, height: 96 },
})
