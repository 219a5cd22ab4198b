export default `
CREATE TABLE dismissed (
  key TEXT PRIMARY KEY NOT NULL,
  kind TEXT NOT NULL,
  at INTEGER NOT NULL
)
`
