import type { ScreenCode } from '@/nav/codes'
import { Gone, MissingPage } from '@/ui/pages/missing'

/** In place of an episode that isn't there, or no longer. */
export const Missing = ({ requested }: { requested: ScreenCode | null }) => (
  <MissingPage code={requested ?? 'H48'} requested={requested}>
    <Gone what="episode" />
  </MissingPage>
)
