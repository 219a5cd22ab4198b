export default `
CREATE TABLE source_prefs (
  source_key TEXT PRIMARY KEY NOT NULL,
  prep INTEGER,
  note INTEGER,
  keep1 INTEGER,
  updated_at INTEGER NOT NULL
)
`
