import { Redirect } from 'expo-router'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { signIn } from '@/account/account'
import { CODE_LENGTH, type CodePurpose } from '@/account/sign-in'
import { completeLogin, useLiveAuth } from '@/account/use-account-service'
import { EMAIL } from '@/core/state/demo-ids'
import { useFrozen } from '@/core/state/frozen'
import { TaText } from '@/design/text/TaText'
import { hrefOf } from '@/nav/href'
import { go } from '@/nav/navigate-ops'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { pause } from '@/platform/pause'
import { useDesigned } from '@/scenes/demo'
import { Button, TextButton } from '@/ui/kit/buttons'
import { ErrorLine } from '@/ui/kit/error-line'
import { OtpField } from '@/ui/kit/otp-field'
import { Shrink } from '@/ui/kit/shrink'
import { CodeGate } from '@/ui/pages/code-gate'
import { finishLogin } from './finish-login'
import { ABOUT, LoginFrame } from './LoginFrame'

type Params = { email?: string; purpose?: string; wait?: string }

/** Where the code is typed in that came by e-mail. */
export function LoginCodeScreen() {
  const { email, purpose, wait } = usePageParams<Params>()
  const requested = useRequestedCode('login-code')
  const isLive = useLiveAuth()
  const designed = useDesigned(({ login }) => login)
  // Without an address no code was sent. The demo's comes along whenever a caller names none.
  if (isLive && (!email || email === EMAIL)) return <Redirect href={hrefOf('H39')} />
  return (
    <CodeGate code="H40" requested={requested}>
      <CodePage
        email={email || EMAIL}
        purpose={purpose === 'signup' || purpose === 'recovery' ? purpose : 'email'}
        waitSec={Number(wait) || (designed?.resendSec ?? 0)}
      />
    </CodeGate>
  )
}

type CodePageProps = { email: string; purpose: CodePurpose; waitSec: number }

function CodePage({ email, purpose, waitSec }: CodePageProps) {
  const isLive = useLiveAuth()
  const [code, setCode] = useState(useDesigned(({ login }) => login.typed)?.join('') ?? '')
  const [failure, setFailure] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  const [isSending, setIsSending] = useState(false)
  const [leftSec, setWait] = useCountdown(waitSec)

  async function confirm(digits = code): Promise<void> {
    if (isBusy || !isLive) return
    setIsBusy(true)
    setFailure('')
    const result = await signIn.withCode(email, digits, purpose)
    setIsBusy(false)
    if (!result.ok) {
      setFailure(result.message)
      if (!result.isUnchecked) setCode('')
      return
    }
    completeLogin(email)
    finishLogin()
    if (purpose !== 'recovery') return
    // Who forgot the password sets a new one first, over the page to which back then leads.
    await pause()
    go('H12', { overlay: 'password' })
  }

  function type(digits: string): void {
    setCode(digits)
    if (digits.length === CODE_LENGTH && digits !== code) void confirm(digits)
  }

  async function resend(): Promise<void> {
    setFailure('')
    setIsSending(true)
    const sent = await signIn.sendCode(email, purpose, { anew: true })
    setIsSending(false)
    if (sent.ok) setWait(sent.waitSec)
    else setFailure(sent.message)
  }

  return (
    <LoginFrame
      code="H40"
      title="输入验证码"
      about={
        <Shrink>
          <TaText
            style={ABOUT}
            runs={[
              { kind: 'text', text: '发到 ' },
              { kind: 'text', text: email, style: { weight: 600, color: 'text' } },
              { kind: 'text', text: ` 的 ${CODE_LENGTH} 位数字` },
            ]}
          />
        </Shrink>
      }
    >
      <OtpField
        k="code"
        length={CODE_LENGTH}
        value={code}
        onChangeText={type}
        onSubmitEditing={() => void confirm()}
      />
      <ErrorLine text={failure} />
      <View style={styles.action}>
        <Button
          full
          variant="primary"
          height={48}
          label="确认"
          disabled={isLive && (isBusy || code.length < CODE_LENGTH)}
          tap={{ k: 'confirm', ...(isLive && { onPress: () => void confirm() }) }}
        />
      </View>
      <View style={styles.again}>
        {leftSec > 0 ? (
          <TaText style={ABOUT}>{`${leftSec} 秒后可以重新发送`}</TaText>
        ) : (
          <TextButton
            label="重新发送"
            color={isSending ? 'text3' : 'text2'}
            tap={{ disabled: isSending, onPress: () => void resend() }}
          />
        )}
        <TextButton label="换个邮箱" tap={{ k: 'changeEmail' }} />
      </View>
      <View style={styles.help}>
        <TextButton label="没收到？" color="text3" tap={{ k: 'help' }} />
      </View>
    </LoginFrame>
  )
}

/** Counts the seconds down, also over a reload; a still design shows where it starts. */
function useCountdown(startSec: number): [number, (seconds: number) => void] {
  const isStill = useFrozen()
  const [endsAt, setEndsAt] = useState(
    () => keptOverReload<number>('next code') ?? Date.now() + startSec * 1000,
  )
  useKeepOverReload('next code', endsAt)
  const [now, setNow] = useState(Date.now)
  const leftSec = Math.max(0, Math.ceil((endsAt - now) / 1000))
  const isOver = leftSec === 0
  useEffect(() => {
    if (isStill || isOver) return
    const timer = setInterval(() => setNow(Date.now()), 500)
    return () => clearInterval(timer)
  }, [isStill, isOver])
  function restart(seconds: number): void {
    setNow(Date.now())
    setEndsAt(Date.now() + seconds * 1000)
  }
  return [isStill ? startSec : leftSec, restart]
}

const styles = StyleSheet.create({
  action: { marginTop: 14 },
  again: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: 16,
    marginTop: 16,
    marginHorizontal: 4,
  },
  help: { alignSelf: 'flex-start', marginTop: 4, marginLeft: 4 },
})
