export default `
ALTER TABLE items ADD COLUMN listed_at INTEGER
--> statement-breakpoint
ALTER TABLE sources ADD COLUMN refreshed_at INTEGER
--> statement-breakpoint
UPDATE sources SET refreshed_at = fetched_at WHERE last_error IS NULL
`
