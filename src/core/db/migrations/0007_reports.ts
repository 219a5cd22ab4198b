export default `
CREATE TABLE reports (
  key TEXT PRIMARY KEY NOT NULL,
  data TEXT NOT NULL,
  at INTEGER NOT NULL
)
`
