import { useAccount } from '@/core/gate/account-state'
import { useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { LiveSubs } from './LiveSubs'
import { subsCode } from './subs-code'

/** Only developers see the designed page. */
const { DemoSubs }: Partial<typeof import('./demo/DemoSubs')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoSubs') : {}

/** What the user has subscribed to. */
export function SubsScreen() {
  const requested = useRequestedCode('subs')
  const code = useAccount(subsCode)
  const isScene = useScene()
  return (
    <CodeGate code={code} requested={requested}>
      {isScene && DemoSubs ? <DemoSubs code={code} /> : <LiveSubs code={code} />}
    </CodeGate>
  )
}
