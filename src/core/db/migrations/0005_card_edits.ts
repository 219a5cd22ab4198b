export default `
CREATE TABLE card_edits (
  key TEXT PRIMARY KEY NOT NULL,
  data TEXT NOT NULL,
  updated_at INTEGER NOT NULL
)
`
