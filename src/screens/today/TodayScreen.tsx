import { useScene } from '@/core/state/frozen'
import { PLANNED } from '@/nav/codes'
import { SwitchTaker, useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { LiveToday } from './live/LiveToday'

/** Only developers see the designed pages. */
const { DemoToday }: Partial<typeof import('./demo/DemoToday')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoToday') : {}

/** The first tab: what is new, and what else there is. */
export function TodayScreen() {
  const requested = useRequestedCode('today')
  if (useScene() && DemoToday) return <DemoToday requested={requested} />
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
