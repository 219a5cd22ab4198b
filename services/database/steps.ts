import {
  ACCOUNT_TABLES,
  CODES_OF_NETWORKS,
  ITEM_SUMS,
  SESSION_CODES,
  SESSION_USE,
  SIGN_UPS,
} from '../account/tables'
import { LINE_GIVERS, LINE_TABLES } from '../lines/tables'
import { PAGE_SIGN_TABLES } from '../page-sign'
import { TRANSCRIPT_GIVERS, TRANSCRIPT_TABLES } from '../transcripts/tables'
import { NOTE_REMAINS } from './remains'

/** Migrations of the server's database. Add new ones at the end; never change an old one. */
export const DATABASE_STEPS: readonly string[] = [
  ACCOUNT_TABLES,
  LINE_TABLES,
  TRANSCRIPT_TABLES,
  CODES_OF_NETWORKS,
  SESSION_USE,
  PAGE_SIGN_TABLES,
  LINE_GIVERS,
  TRANSCRIPT_GIVERS,
  SESSION_CODES,
  ITEM_SUMS,
  // Before this version, SQLite didn't overwrite deleted texts.
  NOTE_REMAINS,
  SIGN_UPS,
]
