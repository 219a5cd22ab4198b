import { useRouter } from 'expo-router'
import { View } from 'react-native'
import { useAccount } from '@/core/gate/account-state'
import { SCREEN_CODES, STEM } from '@/nav/codes'
import { Action, PlainPage } from './plain'

const STATUSES = [
  ['neverSignedIn', '没登录过'],
  ['signedIn', '已登录'],
  ['signedOut', '已退出'],
] as const

/** Lists every designed screen over demo data, and sets the account status that the app sees. */
export function ScreenList() {
  const router = useRouter()
  const { status, setStatus } = useAccount()
  return (
    <PlainPage title="屏幕目录">
      <View role="radiogroup" aria-label="模拟登录状态" style={{ flexDirection: 'row', gap: 8 }}>
        {STATUSES.map(([value, label]) => (
          <Action
            key={value}
            role="radio"
            label={label}
            isOn={status === value}
            onPress={() => setStatus(value)}
          />
        ))}
      </View>
      <Action label="回到正常入口" onPress={() => router.replace('/')} />
      {SCREEN_CODES.map(code => (
        <Action
          key={code}
          role="link"
          label={STEM[code]}
          onPress={() => router.push(`/screen/${code}`)}
        />
      ))}
    </PlainPage>
  )
}
