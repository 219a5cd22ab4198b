export default `
ALTER TABLE prep_tasks ADD COLUMN elapsed_sec REAL
`
