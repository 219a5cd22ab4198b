import type { ScreenCode } from '@/nav/codes'
import { Gone, MissingPage } from '@/ui/pages/missing'

/** Shown if the episode doesn't exist, or no longer does. */
export const Missing = ({ requested }: { requested: ScreenCode | null }) => (
  <MissingPage code={requested ?? 'H48'} requested={requested}>
    <Gone what="episode" />
  </MissingPage>
)
