import { useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { Welcome } from './Welcome'

export const OnboardingScreen = () => (
  <CodeGate code="H13" requested={useRequestedCode('onboarding')}>
    <Welcome />
  </CodeGate>
)
