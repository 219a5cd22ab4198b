export type LoginFigures = {
  /** What the login form starts with. */
  email: string
  /** The digits that a designed screen has typed already. */
  typed: string[]
  /** How long until the code can be sent again. */
  resendSec: number
}

export const LOGIN: LoginFigures = {
  email: '',
  typed: ['4', '0', '7'],
  resendSec: 47,
}
