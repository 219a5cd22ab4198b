import { readSettings } from './settings'
import { start } from './start'
import { StartError } from './start-error'

try {
  const host = await start(readSettings(process.env))
  console.log(`Open http://localhost:${host.port} in a browser. Ctrl-C ends it.`)
  // A signal can come twice: from the terminal and from the script that started us.
  let isClosing = false
  const stop = () => {
    if (!isClosing) host.close().then(() => process.exit(0))
    isClosing = true
  }
  process.on('SIGINT', stop)
  process.on('SIGTERM', stop)
} catch (error) {
  if (!(error instanceof StartError)) throw error
  console.error(error.message)
  process.exit(1)
}
