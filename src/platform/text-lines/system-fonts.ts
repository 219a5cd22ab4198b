import type { TextLook } from './types'

/** What the toolkit's own texts and text fields draw "System" in. */
const SYSTEM = '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif'

export const familyOf = (family: string): string => (family === 'System' ? SYSTEM : family)

/** A face has one weight; what it lacks comes from the system's fonts, which have several. */
export const weightOf = ({ fontFamily = '', fontWeight }: TextLook) =>
  fontWeight ?? (fontFamily.includes('Bold') ? '700' : '400')
