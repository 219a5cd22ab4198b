import { openTestDb } from '../testing'

// Stands in for the user's library in unit tests: an empty one for each file of tests.

export const db = await openTestDb()
