import {
  ACCOUNT_TABLES,
  CODES_OF_NETWORKS,
  ITEM_SUMS,
  KNOWN_DEVICES,
  SESSION_CODES,
  SESSION_USE,
  SIGN_IN_INDEXES,
  SIGN_UPS,
} from '../account/tables'
import { ADD_LINE_CONTRIBUTOR, LINE_TABLES } from '../lines/tables'
import { PAGE_COOKIE_TABLES } from '../page-cookie'
import { ADD_TRANSCRIPT_CONTRIBUTOR, TRANSCRIPT_TABLES } from '../transcripts/tables'
import { MARK_VACUUM_DUE } from './vacuum'

/** Migrations of the server's database. Add new ones at the end; never change an old one. */
export const MIGRATIONS: readonly string[] = [
  ACCOUNT_TABLES,
  LINE_TABLES,
  TRANSCRIPT_TABLES,
  CODES_OF_NETWORKS,
  SESSION_USE,
  PAGE_COOKIE_TABLES,
  ADD_LINE_CONTRIBUTOR,
  ADD_TRANSCRIPT_CONTRIBUTOR,
  SESSION_CODES,
  ITEM_SUMS,
  // Before this version, SQLite didn't overwrite deleted texts.
  MARK_VACUUM_DUE,
  SIGN_UPS,
  KNOWN_DEVICES,
  SIGN_IN_INDEXES,
]
