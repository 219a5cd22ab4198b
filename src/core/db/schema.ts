import { index, integer, primaryKey, real, sqliteTable, text } from 'drizzle-orm/sqlite-core'

// The tables as the migrations leave them. Times are ms since the epoch unless a comment says
// otherwise. Tables refer to each other by keys alone: an item may outlive its source, and a row
// about an item the item.

/** One row for each source, subscribed or only browsed. */
export const sources = sqliteTable('sources', {
  key: text().primaryKey(),
  kind: text({ enum: ['podcast', 'site', 'youtube'] }).notNull(),
  /** Where the feed is fetched now. It may move; the key stays. */
  url: text().notNull(),
  title: text().notNull(),
  author: text(),
  description: text().notNull().default(''),
  imageUrl: text('image_url'),
  siteUrl: text('site_url'),
  /** Shown where there is no picture. */
  iconUrl: text('icon_url'),
  /** As the feed writes it. */
  language: text(),
  etag: text(),
  lastModified: text('last_modified'),
  addedAt: integer('added_at').notNull(),
  /** When it was last tried to fetch the feed, and when that last succeeded. */
  fetchedAt: integer('fetched_at'),
  refreshedAt: integer('refreshed_at'),
  /** The code of the last fetch's failure; null after a success. */
  lastError: text('last_error'),
})

/** Episodes, articles and videos. */
export const items = sqliteTable(
  'items',
  {
    /** Begins with the source's key, by which `ofSource` finds the items. */
    key: text().primaryKey(),
    sourceKey: text('source_key').notNull(),
    kind: text({ enum: ['episode', 'article', 'video'] }).notNull(),
    title: text().notNull(),
    summary: text().notNull().default(''),
    /** The full text as far as the feed carries it. */
    body: text(),
    link: text(),
    publishedAt: integer('published_at'),
    durationSec: real('duration_sec'),
    audioUrl: text('audio_url'),
    audioType: text('audio_type'),
    imageUrl: text('image_url'),
    episode: integer(),
    /** JSON of the feed's transcript link that serves best. */
    transcript: text(),
    /** The full text that was fetched from the article's page. */
    articleText: text('article_text'),
    /** When it was opened, played or marked read; null while unread. */
    readAt: integer('read_at'),
    positionSec: real('position_sec').notNull().default(0),
    finishedAt: integer('finished_at'),
    /** Null when the feed says nothing. */
    membersOnly: integer('members_only', { mode: 'boolean' }),
    /**
     * By this items without a date keep the order of their feed: when it was last read, less their
     * place in it. Null for all others.
     */
    listedAt: integer('listed_at'),
  },
  // All that lists, counts and searches over all items need.
  table => [
    index('items_in_short').on(
      table.sourceKey,
      table.publishedAt,
      table.listedAt,
      table.key,
      table.readAt,
      table.membersOnly,
      table.kind,
      table.title,
      table.episode,
    ),
  ],
)

/** What is being done to make an item ready for study. */
export const prepTasks = sqliteTable('prep_tasks', {
  itemKey: text('item_key').primaryKey(),
  kind: text({ enum: ['episode', 'article', 'local-video'] }).notNull(),
  step: text({ enum: ['download', 'transcribe', 'fetch', 'analyze', 'done'] }).notNull(),
  state: text({ enum: ['queued', 'running', 'failed', 'done'] }).notNull(),
  /** Percent of the current step. */
  progress: integer().notNull().default(0),
  origin: text({ enum: ['user', 'auto', 'resume'] }).notNull(),
  engine: text(),
  model: text(),
  durationSec: real('duration_sec'),
  /** Working time so far. */
  elapsedSec: real('elapsed_sec'),
  /** Runs that failed or were interrupted. */
  attempts: integer().notNull().default(0),
  errorCode: text('error_code'),
  updatedAt: integer('updated_at').notNull(),
})

/** The top shows of a podcast directory's regions. */
export const charts = sqliteTable(
  'charts',
  {
    region: text().notNull(),
    /** From 1. */
    rank: integer().notNull(),
    appleId: text('apple_id'),
    feedUrl: text('feed_url').notNull(),
    title: text().notNull(),
    author: text().notNull().default(''),
    imageUrl: text('image_url'),
    genre: text().notNull().default(''),
    /** JSON list. */
    genreIds: text('genre_ids'),
    /** How many episodes the directory counts. */
    total: integer().notNull().default(0),
    fetchedAt: integer('fetched_at').notNull(),
  },
  table => [primaryKey({ columns: [table.region, table.rank] })],
)

export const savedLines = sqliteTable('saved_lines', {
  key: text().primaryKey(),
  itemKey: text('item_key').notNull(),
  startMs: integer('start_ms').notNull().default(0),
  savedAt: integer('saved_at').notNull(),
  /** JSON of a `SavedLine`. */
  data: text().notNull(),
})

export const savedWords = sqliteTable('saved_words', {
  id: text().primaryKey(),
  savedAt: integer('saved_at').notNull(),
  /** JSON of a `SavedWord`. */
  data: text().notNull(),
})

/** Speech points and words that the user marked as known. */
export const known = sqliteTable('known', {
  key: text().primaryKey(),
  kind: text({ enum: ['point', 'word'] }).notNull(),
  at: integer().notNull(),
})

/** What the user hid from the today tab. */
export const dismissed = sqliteTable('dismissed', {
  key: text().primaryKey(),
  kind: text({ enum: ['item', 'show'] }).notNull(),
  at: integer().notNull(),
})

export const progress = sqliteTable('progress', {
  itemKey: text('item_key').primaryKey(),
  /** Index of the current line. */
  cue: integer(),
  positionMs: integer('position_ms').notNull().default(0),
  /** Since when the item counts as done; null while it doesn't. */
  doneAt: integer('done_at'),
  updatedAt: integer('updated_at').notNull(),
})

/** What the translators have answered. */
export const translations = sqliteTable('translations', {
  key: text().primaryKey(),
  text: text().notNull(),
  at: integer().notNull(),
})

/** The user's own wording on share cards. */
export const cardEdits = sqliteTable('card_edits', {
  key: text().primaryKey(),
  /** JSON. */
  data: text().notNull(),
  updatedAt: integer('updated_at').notNull(),
})

/** The lines of all transcripts, for search. A higher row number was indexed later. */
export const transcriptLines = sqliteTable(
  'transcript_lines',
  {
    itemKey: text('item_key').notNull(),
    /** From 0. */
    idx: integer().notNull(),
    ms: integer().notNull(),
    text: text().notNull(),
    /** The categories of the line's hits between spaces; null until the line is analysed. */
    cats: text(),
  },
  table => [primaryKey({ columns: [table.itemKey, table.idx] })],
)

/** What the user finds wrong or missing in the analysis of a line. */
export const reports = sqliteTable('reports', {
  key: text().primaryKey(),
  /** JSON. */
  data: text().notNull(),
  at: integer().notNull(),
})

/** Switches of single sources. Where one is null, the general setting applies. */
export const sourcePrefs = sqliteTable('source_prefs', {
  sourceKey: text('source_key').primaryKey(),
  /** Prepare new items. */
  prep: integer({ mode: 'boolean' }),
  /** Announce new items. */
  note: integer({ mode: 'boolean' }),
  /** Keep only the newest item's audio. */
  keep1: integer({ mode: 'boolean' }),
  updatedAt: integer('updated_at').notNull(),
})

/** Values of this device, by name. */
export const localKv = sqliteTable('local_kv', {
  key: text().primaryKey(),
  /** JSON. */
  value: text().notNull(),
  updatedAt: integer('updated_at').notNull(),
})

/** Records that follow the user to other devices, by name. */
export const readerSettings = sqliteTable('reader_settings', {
  key: text().primaryKey(),
  /** JSON. */
  value: text().notNull(),
  updatedAt: integer('updated_at').notNull(),
})

export const downloads = sqliteTable('downloads', {
  itemKey: text('item_key').primaryKey(),
  state: text({ enum: ['queued', 'running', 'failed', 'done'] }).notNull(),
  origin: text({ enum: ['user', 'auto'] }).notNull(),
  /** Received so far. */
  bytes: integer().notNull().default(0),
  /** Expected in all, in bytes. */
  total: integer(),
  file: text(),
  errorCode: text('error_code'),
  /** Runs that failed or were interrupted. */
  attempts: integer().notNull().default(0),
  /** When the download began or ended, or its file was last opened. */
  openedAt: integer('opened_at').notNull(),
  updatedAt: integer('updated_at').notNull(),
})

/** Pieces of text that the user kept from elsewhere. */
export const clips = sqliteTable('clips', {
  id: text().primaryKey(),
  url: text().notNull(),
  /** Of the page. */
  title: text().notNull().default(''),
  exact: text().notNull(),
  /** What stood just before and after it. */
  prefix: text().notNull().default(''),
  suffix: text().notNull().default(''),
  folderId: text('folder_id'),
  /** ISO 8601 in UTC with ms, so that the order of the texts is that of the times. */
  savedAt: text('saved_at').notNull(),
})

/** Rows and files of accounts that are not signed in at the moment. */
export const accountShelf = sqliteTable(
  'account_shelf',
  {
    id: integer().primaryKey({ autoIncrement: true }),
    owner: text().notNull(),
    /** The table that the row comes from, or the name of a file. */
    tbl: text().notNull(),
    /** 0 for what may go once the owner has been away for long, since it can be fetched again. */
    keep: integer().notNull(),
    /** JSON of the row, or the file's text. */
    data: text().notNull(),
  },
  table => [index('account_shelf_owner').on(table.owner, table.tbl)],
)

/**
 * What the account has of each synced row, what it has yet to get, and the rows of other devices
 * that have no table of their own.
 */
export const syncRows = sqliteTable(
  'sync_rows',
  {
    kind: text().notNull(),
    key: text().notNull(),
    /** JSON. */
    value: text().notNull(),
    at: integer().notNull(),
  },
  table => [primaryKey({ columns: [table.kind, table.key] })],
)

/** What the sync has to remember, by name. */
export const syncState = sqliteTable('sync_state', {
  key: text().primaryKey(),
  /** JSON. */
  value: text().notNull(),
  updatedAt: integer('updated_at').notNull(),
})

/** Sources that were opened without a subscription. */
export const browsedSources = sqliteTable('browsed_sources', {
  key: text().primaryKey(),
  at: integer().notNull(),
})

/** @internal */
export const dbSchema = {
  sources,
  items,
  prepTasks,
  charts,
  savedLines,
  savedWords,
  known,
  dismissed,
  progress,
  translations,
  cardEdits,
  transcriptLines,
  reports,
  sourcePrefs,
  localKv,
  readerSettings,
  downloads,
  clips,
  accountShelf,
  syncRows,
  syncState,
  browsedSources,
}

export type DbSource = typeof sources.$inferSelect
export type DbItem = typeof items.$inferSelect
export type DbPrepTask = typeof prepTasks.$inferSelect
export type DbChart = typeof charts.$inferSelect
export type DbSavedLine = typeof savedLines.$inferSelect
export type DbKnown = typeof known.$inferSelect
export type DbDismissed = typeof dismissed.$inferSelect
export type DbProgress = typeof progress.$inferSelect
export type DbDownload = typeof downloads.$inferSelect
export type DbClip = typeof clips.$inferSelect
