import { escaped } from './escaped'

/**
 * Returns a regular expression that finds what the user typed. Ignores case and the kind of
 * apostrophe, because phones capitalise the first letter and type ' where books have ’.
 */
export const wantedOf = (query: string): RegExp =>
  new RegExp(`(${escaped(query.trim()).replace(/['’]/g, "['’]")})`, 'iu')
