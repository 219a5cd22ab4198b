import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ScreenCode } from '@/nav/codes'
import { Screen } from '@/ui/kit/screen'
import { IconButton, LargeTitle, TopBar } from '@/ui/kit/top-bar'

type Props = {
  code: ScreenCode
  title: string
  /** The line below the title. */
  about: ReactNode
  /** Stays at the foot of the page. */
  foot?: ReactNode
  children: ReactNode
}

/** What the pages of the sign-in have in common. */
export function LoginFrame({ code, title, about, foot, children }: Props) {
  return (
    <Screen code={code} bottomInset={96} keyboardTaps="handled" chrome={foot}>
      <TopBar left={<IconButton icon="back" tap={{ k: 'back' }} />} />
      <LargeTitle text={title} />
      <View style={styles.about}>{about}</View>
      <View style={styles.body}>{children}</View>
    </Screen>
  )
}

export const ABOUT = {
  family: 'cn',
  size: 14,
  weight: 400,
  lineHeight: 1.6,
  color: 'text2',
} as const

const styles = StyleSheet.create({
  about: { flexDirection: 'row', alignItems: 'center', marginTop: 8, marginHorizontal: 20 },
  body: { marginTop: 24, marginHorizontal: 16 },
})
