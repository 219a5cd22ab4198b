/** Lines are identified by the SHA-256 digest of their text. */
export const LINE_TABLES = `
  CREATE TABLE lines (
    key TEXT NOT NULL,
    src TEXT NOT NULL,
    lang TEXT NOT NULL,
    line TEXT NOT NULL,
    text TEXT NOT NULL,
    PRIMARY KEY (key, src, lang, line)
  ) WITHOUT ROWID;
`

/** Adds the id of the user who contributed the line, or null if unknown. */
export const ADD_LINE_CONTRIBUTOR = 'ALTER TABLE lines ADD COLUMN user_id TEXT;'
