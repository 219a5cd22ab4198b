import { createHash } from 'node:crypto'
import { realpathSync, rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Claims a folder for this process. Resolves to null when a running process has it. The claim
 * is a local socket: the system closes it however the process ends, which no lock file survives.
 */
export async function claimFolder(folder: string): Promise<Server | null> {
  const name = createHash('sha256').update(realpathSync(folder)).digest('hex').slice(0, 16)
  const socket =
    process.platform === 'win32'
      ? `\\\\.\\pipe\\tavolin-${name}`
      : join(tmpdir(), `tavolin-${name}.sock`)
  const claim = await listen(socket)
  if (claim || (await isAnswered(socket))) return claim
  // Left behind by a process that was killed.
  rmSync(socket, { force: true })
  return listen(socket)
}

function listen(socket: string): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer(visitor => visitor.destroy())
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    )
    server.listen(socket, () => resolve(server.unref()))
  })
}

function isAnswered(socket: string): Promise<boolean> {
  return new Promise(resolve => {
    const visitor = connect(socket, () => {
      visitor.destroy()
      resolve(true)
    })
    visitor.once('error', () => resolve(false))
  })
}
