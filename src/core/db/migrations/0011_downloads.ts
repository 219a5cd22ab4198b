export default `
CREATE TABLE downloads (
  item_key TEXT PRIMARY KEY NOT NULL,
  state TEXT NOT NULL,
  origin TEXT NOT NULL,
  bytes INTEGER NOT NULL DEFAULT 0,
  total INTEGER,
  file TEXT,
  error_code TEXT,
  attempts INTEGER NOT NULL DEFAULT 0,
  opened_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL
)
`
