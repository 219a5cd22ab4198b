import { useScene } from '@/core/state/frozen'
import { CodeGate } from '@/nav/code-gate'
import { useRequestedCode } from '@/nav/page-code'
import { Welcome } from '@/shell/welcome/Welcome'
import { LevelChoice } from './LevelChoice'

export function OnboardingScreen() {
  const requested = useRequestedCode('onboarding')
  return (
    <CodeGate code="H13" requested={requested}>
      {useScene() ? <LevelChoice /> : <Welcome />}
    </CodeGate>
  )
}
