import { createHash, randomBytes } from 'node:crypto'
import { mkdtempSync, readdirSync, realpathSync, renameSync, rmSync, symlinkSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'

export type Claim = { close(): void }

const NAME = /^claim-\w+\.sock$/

/** Most systems truncate longer paths of Unix sockets. */
const MAX_PATH = 103

/** A running process answers at once, unless it is suspended. */
const ANSWER_MS = 2000

/**
 * Locks a folder for this process. Resolves to null if another running process has it. The lock is
 * a Unix socket in the folder itself, so it also works between containers that share the folder.
 * The system closes the socket however the process ends; a lock file would stay behind.
 */
export async function lockFolder(folder: string): Promise<Claim | null> {
  const place = realpathSync(folder)
  if (process.platform === 'win32') return claimPipe(place)
  // A random name: of two processes that start at once, neither removes the other's socket.
  const own = `claim-${randomBytes(4).toString('hex')}.sock`
  return withShortPath(place, `${own}.new`, way => claimAmongOthers(place, way, own))
}

/** Of processes that start at the same moment, the one whose socket name sorts first wins. */
async function claimAmongOthers(place: string, way: string, own: string): Promise<Claim | null> {
  let [isRunning, isLate] = [false, false]
  const server = createServer(visitor => {
    visitor.on('error', () => {})
    visitor.once('data', name => {
      if (!isRunning && String(name) < own) isLate = true
      visitor.end(isLate ? 'yours' : 'mine')
    })
  })
  await listen(server, join(way, `${own}.new`))
  // Renamed only once it listens, or others would take it for the socket of a dead process.
  renameSync(join(place, `${own}.new`), join(place, own))
  const claim = {
    close() {
      server.close()
      rmSync(join(place, own), { force: true })
    },
  }
  for (const name of readdirSync(place)) {
    if (!NAME.test(name) || name === own) continue
    const answer = await ask(join(way, name), own)
    if (answer === 'mine') {
      claim.close()
      return null
    }
    // A killed process has left this socket behind.
    if (answer === null) rmSync(join(place, name), { force: true })
  }
  if (isLate) {
    claim.close()
    return null
  }
  isRunning = true
  return claim
}

/** Locks with a named pipe, whose name Windows gives to one process only. */
async function claimPipe(place: string): Promise<Claim | null> {
  const name = createHash('sha256').update(place).digest('hex').slice(0, 16)
  const server = createServer(visitor => visitor.destroy())
  try {
    await listen(server, `\\\\.\\pipe\\tavolin-${name}`)
    return server
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return null
    throw error
  }
}

/** Calls `work` with a path to the folder that is short enough for a socket of this name. */
async function withShortPath<T>(
  place: string,
  name: string,
  work: (way: string) => Promise<T>,
): Promise<T> {
  const isShort = (way: string) => Buffer.byteLength(join(way, name)) <= MAX_PATH
  const way = [place, relative(process.cwd(), place)].find(isShort)
  if (way !== undefined) return work(way)
  const folder = mkdtempSync(join(tmpdir(), 'tavolin-'))
  try {
    const link = join(folder, 'data')
    if (!isShort(link)) throw new Error(`the paths ${place} and ${link} are too long`)
    symlinkSync(place, link)
    return await work(link)
  } finally {
    rmSync(folder, { recursive: true })
  }
}

function listen(server: Server, socket: string): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    server.listen(socket, () => {
      server.unref()
      resolve()
    })
  })
}

/**
 * Asks the process behind a socket for the folder. Returns null if that process is gone, and "mine"
 * (refused) unless it clearly answers "yours".
 */
function ask(socket: string, own: string): Promise<'mine' | 'yours' | null> {
  return new Promise(resolve => {
    let answer = ''
    const visitor = connect(socket, () => visitor.write(own))
    const giveUp = setTimeout(() => visitor.destroy(), ANSWER_MS)
    visitor.on('data', part => {
      answer += part
    })
    visitor.once('error', ({ code }: NodeJS.ErrnoException) => {
      if (code === 'ECONNREFUSED' || code === 'ENOENT') resolve(null)
    })
    visitor.once('close', () => {
      clearTimeout(giveUp)
      resolve(answer === 'yours' ? 'yours' : 'mine')
    })
  })
}
