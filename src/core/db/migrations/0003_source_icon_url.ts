export default `
ALTER TABLE sources ADD COLUMN icon_url TEXT
`
