export const PASSWORD_MIN = 8
/** In UTF-8: what lies behind that, some services ignore. */
export const PASSWORD_MAX = 72

export const PASSWORD_TEXT = `密码至少 ${PASSWORD_MIN} 位`

export const isGoodPassword = (password: string): boolean =>
  [...password].length >= PASSWORD_MIN && new TextEncoder().encode(password).length <= PASSWORD_MAX
