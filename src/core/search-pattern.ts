import { escapeRegExp } from './escape-reg-exp'

/**
 * Returns a regular expression that finds what the user typed. Ignores case and the kind of
 * apostrophe, because phones capitalise the first letter and type ' where books have ’.
 */
export const searchPattern = (query: string): RegExp =>
  new RegExp(`(${escapeRegExp(query.trim()).replace(/['’]/g, "['’]")})`, 'iu')
