import { useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { Welcome } from './Welcome'

/** Only developers see the designed page. */
const { DemoWelcome }: Partial<typeof import('./demo/DemoWelcome')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoWelcome') : {}

export function OnboardingScreen() {
  const requested = useRequestedCode('onboarding')
  const isScene = useScene()
  return (
    <CodeGate code="H13" requested={requested}>
      {isScene && DemoWelcome ? <DemoWelcome /> : <Welcome />}
    </CodeGate>
  )
}
