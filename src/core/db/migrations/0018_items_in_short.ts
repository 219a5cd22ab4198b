// A covering index for lists, counts and searches over all items. Without it, they would also read
// every item's show notes.
export default `
CREATE INDEX items_in_short ON items
  (source_key, published_at, listed_at, key, read_at, members_only, kind, title, episode)
`
