export default `
CREATE TABLE prep_tasks (
  item_key TEXT PRIMARY KEY NOT NULL,
  kind TEXT NOT NULL,
  step TEXT NOT NULL,
  state TEXT NOT NULL,
  progress INTEGER NOT NULL DEFAULT 0,
  origin TEXT NOT NULL,
  engine TEXT,
  model TEXT,
  duration_sec REAL,
  attempts INTEGER NOT NULL DEFAULT 0,
  error_code TEXT,
  updated_at INTEGER NOT NULL
)
`
