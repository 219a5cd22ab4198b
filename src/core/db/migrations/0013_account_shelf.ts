export default `
CREATE TABLE account_shelf (
  id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL,
  owner TEXT NOT NULL,
  tbl TEXT NOT NULL,
  keep INTEGER NOT NULL,
  data TEXT NOT NULL
)
--> statement-breakpoint
CREATE INDEX account_shelf_owner ON account_shelf (owner, tbl)
`
