export default `
CREATE TABLE transcript_lines (
  item_key TEXT NOT NULL,
  idx INTEGER NOT NULL,
  ms INTEGER NOT NULL,
  text TEXT NOT NULL,
  cats TEXT,
  PRIMARY KEY (item_key, idx)
)
`
