import { type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'

/** LIKE is faster, but ignores case only for a to z, and distinguishes ' from ’. */
const BEYOND_LIKE = /['’]|(?![a-z])[\p{Ll}\p{Lu}]/iu

/**
 * SQL condition: the column contains the text. Like `searchPattern`, ignores case and the kind of
 * apostrophe.
 */
export function contains(column: SQLiteColumn, text: string): SQL {
  if (BEYOND_LIKE.test(text)) return sql`${column} glob ${`*${globOf(text)}*`}`
  const pattern = `%${text.replace(/[\\%_]/g, '\\$&')}%`
  return sql`${column} like ${pattern} escape '\\'`
}

/** SQL condition: the column equals the text. Ignores case and the kind of apostrophe. */
export const textEquals = (column: SQLiteColumn, text: string): SQL =>
  sql`${column} glob ${globOf(text)}`

const globOf = (text: string) => Array.from(text, globOfChar).join('')

function globOfChar(char: string): string {
  if (/['’]/.test(char)) return "['’]"
  const forms = [char.toLowerCase(), char.toUpperCase()]
  const hasCase = forms[0] !== forms[1] && forms.every(form => Array.from(form).length === 1)
  return hasCase ? `[${forms.join('')}]` : char.replace(/[*?[]/, '[$&]')
}
