export default `
CREATE TABLE translations (
  key TEXT PRIMARY KEY NOT NULL,
  text TEXT NOT NULL,
  at INTEGER NOT NULL
)
`
