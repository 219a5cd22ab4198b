import { StyleSheet, Text, View } from 'react-native'
import { faceOf, fontOf } from '@/design/text/faces'
import { useTheme } from '@/design/theme'

export function OpeningScreen() {
  const { c } = useTheme()
  return (
    <View style={[styles.page, { backgroundColor: c.bg }]} testID="opening">
      <Text style={[styles.name, { color: c.text }]} role="heading">
        Tavolin
      </Text>
      <Text style={[styles.promise, { color: c.text2 }]}>
        {'用真实的播客、视频、文章和书，\n学一门外语。'}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', paddingHorizontal: 32, gap: 12 },
  name: { ...fontOf(faceOf('cn', 600)), fontSize: 40, lineHeight: 56, letterSpacing: -0.5 },
  promise: { ...fontOf(faceOf('cn', 400)), fontSize: 16, lineHeight: 27 },
})
