import type { ScreenCode } from '@/nav/codes'
import { back } from '@/nav/navigate-ops'
import { Screen } from '@/ui/kit/screen'
import { IconButton, TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { Gone } from '@/ui/pages/gone'

/** In place of an episode that isn't there, or no longer. */
export function Missing({ requested }: { requested: ScreenCode | null }) {
  const code = requested ?? 'H48'
  return (
    <CodeGate code={code} requested={requested}>
      <Screen code={code}>
        <TopBar left={<IconButton icon="back" tap={{ labelOverride: '返回', onPress: back }} />} />
        <Gone what="episode" />
      </Screen>
    </CodeGate>
  )
}
