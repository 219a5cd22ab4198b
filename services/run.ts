import type { RunningHost } from './host'
import { StartError } from './start-error'

/** Starts the server, prints its URL, and closes it cleanly on SIGINT or SIGTERM. */
export async function run(start: () => Promise<RunningHost>): Promise<void> {
  try {
    const host = await start()
    console.log(`Open http://localhost:${host.port} in a browser. Ctrl-C ends it.`)
    // The signal can come twice: from the terminal, and from the script that started this process.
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
}
