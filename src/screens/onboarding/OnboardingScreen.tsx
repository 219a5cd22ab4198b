import { useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { CodeGate } from '@/ui/pages/code-gate'
import { Welcome } from './Welcome'

/** Only designed. With an import, the demo world would hold up the welcome. */
const LevelChoice: typeof Welcome =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./LevelChoice').LevelChoice : Welcome

export function OnboardingScreen() {
  const requested = useRequestedCode('onboarding')
  return (
    <CodeGate code="H13" requested={requested}>
      {useScene() ? <LevelChoice /> : <Welcome />}
    </CodeGate>
  )
}
