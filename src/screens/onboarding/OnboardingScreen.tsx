import { useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { LevelChoice } from './LevelChoice'
import { Welcome } from './Welcome'

export function OnboardingScreen() {
  const requested = useRequestedCode('onboarding')
  return (
    <CodeGate code="H13" requested={requested}>
      {useScene() ? <LevelChoice /> : <Welcome />}
    </CodeGate>
  )
}
