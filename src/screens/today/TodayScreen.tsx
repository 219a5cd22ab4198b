import { useScene } from '@/core/state/frozen'
import { PLANNED } from '@/nav/codes'
import { SwitchTaker, useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { DemoToday } from './demo/DemoToday'
import { LiveToday } from './live/LiveToday'

/** The first tab: what is new, and what else there is. */
export function TodayScreen() {
  const requested = useRequestedCode('today')
  if (useScene()) return <DemoToday requested={requested} />
  return (
    <CodeGate code="H64" requested={requested}>
      {/* The other looks of the page are only designed. */}
      <SwitchTaker
        route="today"
        code="H64"
        accept={code => !PLANNED.has(code)}
        onSwitch={() => {}}
      />
      <LiveToday />
    </CodeGate>
  )
}
