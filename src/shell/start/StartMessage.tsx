import { Pressable, StyleSheet, Text, View } from 'react-native'
import { faceOf, fontOf } from '@/design/text/faces'
import { useTheme } from '@/design/theme'

type StartMessageProps = {
  title?: string
  advice?: string
  action?: { label: string; onPress(): void }
}

/** The whole screen while the app can't be drawn yet; without a title it is just the ground. */
export function StartMessage({ title, advice, action }: StartMessageProps) {
  const { c } = useTheme()
  return (
    <View style={[styles.ground, { backgroundColor: c.bg }]}>
      {title && (
        <View style={styles.message} role="alert">
          <Text style={[styles.title, { color: c.text }]}>{title}</Text>
          <Text selectable style={[styles.advice, { color: c.text2 }]}>
            {advice}
          </Text>
          {action && (
            <Pressable
              role="button"
              onPress={action.onPress}
              style={({ pressed }) => [
                styles.action,
                { backgroundColor: c.primary, opacity: pressed ? 0.7 : 1 },
              ]}
            >
              <Text style={[styles.actionLabel, { color: c.onPrimary }]}>{action.label}</Text>
            </Pressable>
          )}
        </View>
      )}
    </View>
  )
}

const regular = fontOf(faceOf('cn', 400))
const semiBold = fontOf(faceOf('cn', 600))

const styles = StyleSheet.create({
  ground: { flex: 1, justifyContent: 'center', paddingHorizontal: 32 },
  message: { gap: 12, maxWidth: 420, width: '100%', alignSelf: 'center' },
  title: { ...semiBold, fontSize: 22, lineHeight: 32 },
  advice: { ...regular, fontSize: 15, lineHeight: 25 },
  action: {
    alignSelf: 'flex-start',
    justifyContent: 'center',
    height: 44,
    paddingHorizontal: 20,
    borderRadius: 22,
    marginTop: 12,
  },
  actionLabel: { ...semiBold, fontSize: 15 },
})
