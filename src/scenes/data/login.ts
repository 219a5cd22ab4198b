export type LoginFigures = {
  /** Initial content of the login form. */
  email: string
  /** Digits already typed in the scene. */
  typed: string[]
  /** Seconds until the code can be sent again. */
  resendSec: number
}

export const LOGIN: LoginFigures = {
  email: '',
  typed: ['4', '0', '7'],
  resendSec: 47,
}
