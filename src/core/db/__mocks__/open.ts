import { openTestDb } from '../testing'

// Replaces the user's database in unit tests: an empty one for each test file.

export const db = await openTestDb()
