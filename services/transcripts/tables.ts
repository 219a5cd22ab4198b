/** One for each episode, as the app sent it. */
export const TRANSCRIPT_TABLES = `
  CREATE TABLE transcripts (
    key TEXT NOT NULL PRIMARY KEY,
    lang TEXT NOT NULL,
    vtt TEXT NOT NULL,
    sig TEXT NOT NULL
  );
`

/** Null where nobody knows who gave the transcript. */
export const TRANSCRIPT_GIVERS = 'ALTER TABLE transcripts ADD COLUMN user_id TEXT;'
