export const PASSWORD_MIN = 8
/** Maximum length in bytes of UTF-8. Some services ignore the rest (bcrypt's limit). */
export const PASSWORD_MAX = 72

export const PASSWORD_TEXT = `密码至少 ${PASSWORD_MIN} 位`

export const isGoodPassword = (password: string): boolean =>
  [...password].length >= PASSWORD_MIN && new TextEncoder().encode(password).length <= PASSWORD_MAX
