import { METHOD_LABEL, syncGood, syncText } from '@/account/labels'
import { useSync } from '@/account/use-sync'
import { useAccount } from '@/core/gate/account-state'
import { useScene } from '@/core/state/frozen'
import { AccountRow } from '@/ui/kit/settings-rows'
import { initialOf, useAccountView } from '../account/account-view'

/** Who is signed in, or the way to sign in. */
export function AccountCard() {
  const isSignedIn = useAccount(({ status }) => status === 'signedIn')
  const isScene = useScene()
  const { email, about, synced } = useAccountView()
  const sync = useLiveSync()
  if (!isSignedIn) return <AccountRow title="登录" tap={{ k: 'login' }} tapOn="title" />
  const state = isScene ? { sub: about, synced } : sync
  return (
    <AccountRow
      letter={initialOf(email)}
      title={email}
      {...state}
      tap={{ k: 'account', ...(!isScene && { labelOverride: `账号：${email}，${state.sub}` }) }}
    />
  )
}

/** How far the account is in step; before its first sync, how its user signed in. */
function useLiveSync(): { sub: string; synced?: boolean } {
  const { status } = useSync()
  const method = useAccount(state => state.method)
  const text = syncText(status)
  if (text === '') return { sub: method ? METHOD_LABEL[method] : '' }
  return { sub: text, synced: syncGood(status) }
}
