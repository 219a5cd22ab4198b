import { createHash, randomBytes } from 'node:crypto'
import { readdirSync, realpathSync, rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { join, relative } from 'node:path'

const NAME = /^claim-\w+\.sock$/

/** Most systems know sockets by no longer path; what is beyond it would be cut off. */
const MAX_PATH = 103

/**
 * Claims a folder for this process. Resolves to null when a running process has it. The claim
 * is a local socket in the folder itself, so that it holds wherever the folder can be seen from,
 * other containers included. The system closes it however the process ends, which no lock file
 * survives.
 */
export async function claimFolder(folder: string): Promise<Server | null> {
  const place = realpathSync(folder)
  if (process.platform === 'win32') return listen(pipeOf(place))
  // Each has a name of its own: of two that start at once, none can take the other's away.
  const own = `claim-${randomBytes(4).toString('hex')}.sock`
  const claim = await listen(shortPath(join(place, own)))
  for (const name of readdirSync(place)) {
    if (!NAME.test(name) || name === own) continue
    const socket = join(place, name)
    if (await isAnswered(shortPath(socket))) {
      claim?.close()
      return null
    }
    // Left behind by a process that was killed.
    rmSync(socket, { force: true })
  }
  return claim
}

const pipeOf = (place: string) =>
  `\\\\.\\pipe\\tavolin-${createHash('sha256').update(place).digest('hex').slice(0, 16)}`

function shortPath(path: string): string {
  const fromHere = relative(process.cwd(), path)
  const shorter = fromHere.length < path.length ? fromHere : path
  if (Buffer.byteLength(shorter) > MAX_PATH) throw new Error(`the path ${path} is too long`)
  return shorter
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

/** Whoever doesn't clearly refuse may be alive. */
function isAnswered(socket: string): Promise<boolean> {
  return new Promise(resolve => {
    const visitor = connect(socket, () => {
      visitor.destroy()
      resolve(true)
    })
    visitor.once('error', ({ code }: NodeJS.ErrnoException) =>
      resolve(code !== 'ECONNREFUSED' && code !== 'ENOENT'),
    )
  })
}
