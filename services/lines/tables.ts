/** A line is known by the SHA-256 digest of its text. */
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

/** Null where nobody knows who gave the line. */
export const LINE_GIVERS = 'ALTER TABLE lines ADD COLUMN user_id TEXT;'
