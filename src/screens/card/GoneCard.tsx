import type { ScreenCode } from '@/nav/codes'
import { Gone, MissingPage } from '@/ui/pages/missing'

type Props = { code: ScreenCode; requested: ScreenCode | null }

/** In place of the card of a line that exists nowhere any more. */
export const GoneCard = (props: Props) => (
  <MissingPage {...props}>
    <Gone what="line" />
  </MissingPage>
)
