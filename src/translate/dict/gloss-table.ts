import { wordTable } from './word-table'
import type { GlossTable } from './words'

/** The Chinese of words, for scripts that have the file as text. */
export const glossTable = (json: string): GlossTable => wordTable(new TextEncoder().encode(json))
