import { escaped } from './escaped'

/**
 * Finds what a user typed. Phones begin that with a capital and write ' where books have ’, so
 * neither counts.
 */
export const wantedOf = (query: string): RegExp =>
  new RegExp(`(${escaped(query.trim()).replace(/['’]/g, "['’]")})`, 'iu')
