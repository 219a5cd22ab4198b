import { EMAIL } from '@/registry/samples'

export type LoginFigures = {
  /** What the login form starts with. */
  email: string
  /** The demo account, to which a designed screen has sent its code. */
  codeTo: string
  codeLength: number
  /** The digits that a designed screen has typed already. */
  typed: string[]
  /** How long until the code can be sent again. */
  resendSec: number
}

export const LOGIN: LoginFigures = {
  email: '',
  codeTo: EMAIL,
  codeLength: 6,
  typed: ['4', '0', '7'],
  resendSec: 47,
}
