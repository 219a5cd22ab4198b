export default `
CREATE TABLE browsed_sources (
  key TEXT PRIMARY KEY NOT NULL,
  at INTEGER NOT NULL
)
`
