import { ACCOUNT_TABLES } from '../account/tables'
import { LINE_TABLES } from '../lines/tables'
import { TRANSCRIPT_TABLES } from '../transcripts/tables'

/** How the host's database came to be what it is. Add at the end; never change an old step. */
export const DATABASE_STEPS: readonly string[] = [ACCOUNT_TABLES, LINE_TABLES, TRANSCRIPT_TABLES]
