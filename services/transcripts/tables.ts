/** One transcript per episode, as the app sent it. */
export const TRANSCRIPT_TABLES = `
  CREATE TABLE transcripts (
    key TEXT NOT NULL PRIMARY KEY,
    lang TEXT NOT NULL,
    vtt TEXT NOT NULL,
    sig TEXT NOT NULL
  );
`

/** Adds the id of the user who contributed the transcript, or null if unknown. */
export const ADD_TRANSCRIPT_CONTRIBUTOR = 'ALTER TABLE transcripts ADD COLUMN user_id TEXT;'
