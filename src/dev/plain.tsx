import { Stack } from 'expo-router'
import type { ReactNode } from 'react'
import { Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { useTheme } from '@/design/theme'

// Developer pages use React Native's plain components, because the app's own may depend on what is
// being checked.

const RED = '#D0483E'

export function PlainPage({ title, children }: { title: string; children: ReactNode }) {
  const { c } = useTheme()
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title }} />
      <ScrollView
        style={{ backgroundColor: c.bg }}
        contentInsetAdjustmentBehavior="automatic"
        contentContainerStyle={styles.page}
      >
        {children}
      </ScrollView>
    </>
  )
}

type LineProps = {
  text: string
  tone?: 'text' | 'text2' | 'red'
  size?: number
  role?: 'heading' | 'status'
}

export function Line({ text, tone = 'text', size = 15, role }: LineProps) {
  const { c } = useTheme()
  const color = tone === 'red' ? RED : c[tone]
  return (
    <Text role={role} selectable style={{ color, fontSize: size, lineHeight: size * 1.5 }}>
      {text}
    </Text>
  )
}

type ActionProps = {
  label: string
  role?: 'button' | 'link' | 'radio'
  isOn?: boolean
  isDisabled?: boolean
  onPress(): void
}

export function Action({ label, role = 'button', isOn, isDisabled, onPress }: ActionProps) {
  const { c } = useTheme()
  return (
    <Pressable
      role={role}
      aria-label={label}
      aria-checked={isOn}
      aria-disabled={isDisabled}
      disabled={isDisabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.action,
        { borderColor: isOn ? c.text : c.divider, opacity: pressed || isDisabled ? 0.5 : 1 },
      ]}
    >
      <Text style={{ color: c.text, fontSize: 15 }}>{label}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  page: { padding: 16, paddingBottom: 60, gap: 10 },
  action: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 8,
  },
})
