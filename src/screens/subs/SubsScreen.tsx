import { useAccount } from '@/core/gate/account-state'
import { useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { DemoSubs } from './DemoSubs'
import { LiveSubs } from './LiveSubs'
import { subsCode } from './subs-code'

/** What the user has subscribed to. */
export function SubsScreen() {
  const requested = useRequestedCode('subs')
  const code = useAccount(subsCode)
  return (
    <CodeGate code={code} requested={requested}>
      {useScene() ? <DemoSubs code={code} /> : <LiveSubs code={code} />}
    </CodeGate>
  )
}
