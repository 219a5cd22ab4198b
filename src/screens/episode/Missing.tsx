import type { ScreenCode } from '@/nav/codes'
import { back } from '@/nav/navigate-ops'
import { IconButton, TopBar } from '@/ui/kit/top-bar'
import { Gone, MissingPage } from '@/ui/pages/missing'

/** In place of an episode that isn't there, or no longer. */
export function Missing({ requested }: { requested: ScreenCode | null }) {
  const bar = (
    <TopBar left={<IconButton icon="back" tap={{ labelOverride: '返回', onPress: back }} />} />
  )
  return (
    <MissingPage code={requested ?? 'H48'} requested={requested} bar={bar}>
      <Gone what="episode" />
    </MissingPage>
  )
}
