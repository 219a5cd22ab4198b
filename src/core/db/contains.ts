import { type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'

/** LIKE is faster, but of all capitals knows only those of a to z, and of apostrophes none. */
const BEYOND_LIKE = /['’]|(?![a-z])[\p{Ll}\p{Lu}]/iu

/** Whether a column holds this text. Like `wantedOf`, it minds neither capitals nor apostrophes. */
export function contains(column: SQLiteColumn, text: string): SQL {
  if (BEYOND_LIKE.test(text)) return sql`${column} glob ${`*${formsOf(text)}*`}`
  const pattern = `%${text.replace(/[\\%_]/g, '\\$&')}%`
  return sql`${column} like ${pattern} escape '\\'`
}

/** The same for a column that holds nothing else. */
export const isText = (column: SQLiteColumn, text: string): SQL =>
  sql`${column} glob ${formsOf(text)}`

const formsOf = (text: string) => Array.from(text, formOf).join('')

function formOf(sign: string): string {
  if (/['’]/.test(sign)) return "['’]"
  const forms = [sign.toLowerCase(), sign.toUpperCase()]
  const hasCase = forms[0] !== forms[1] && forms.every(form => Array.from(form).length === 1)
  return hasCase ? `[${forms.join('')}]` : sign.replace(/[*?[]/, '[$&]')
}
