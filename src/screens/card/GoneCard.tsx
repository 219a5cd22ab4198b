import type { ScreenCode } from '@/nav/codes'
import { Gone, MissingPage } from '@/ui/pages/missing'

type Props = { code: ScreenCode; requested: ScreenCode | null }

/** Shown if the card's line no longer exists. */
export const GoneCard = (props: Props) => (
  <MissingPage {...props}>
    <Gone what="line" />
  </MissingPage>
)
