// Lists, counts and searches over all items find here what they need. In the table itself they
// would read the notes of every item as well.
export default `
CREATE INDEX items_in_short ON items
  (source_key, published_at, listed_at, key, read_at, members_only, kind, title, episode)
`
