import { run } from './run'
import { readSettings } from './settings'
import { start } from './start'

await run(() => start(readSettings(process.env)))
