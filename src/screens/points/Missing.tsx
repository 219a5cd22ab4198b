import type { ScreenCode } from '@/nav/codes'
import { IconButton, TopBar } from '@/ui/kit/top-bar'
import { Gone, MissingPage } from '@/ui/pages/missing'

/** Shown if the item doesn't exist, or no longer does. */
export const Missing = ({ requested }: { requested: ScreenCode | null }) => (
  <MissingPage
    code={requested ?? 'H09'}
    requested={requested}
    bar={<TopBar left={<IconButton icon="back" tap={{ k: 'back' }} />} />}
  >
    <Gone what="origin" />
  </MissingPage>
)
