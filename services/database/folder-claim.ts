import { createHash, randomBytes } from 'node:crypto'
import { mkdtempSync, readdirSync, realpathSync, renameSync, rmSync, symlinkSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'

export type Claim = { close(): void }

const NAME = /^claim-\w+\.sock$/

/** Most systems know sockets by no longer path; what is beyond it would be cut off. */
const MAX_PATH = 103

/** Whoever lives answers at once, unless the process was halted. */
const ANSWER_MS = 2000

/**
 * Claims a folder for this process. Resolves to null when a running process has it. The claim
 * is a local socket in the folder itself, so that it holds wherever the folder can be seen from,
 * other containers included. The system closes it however the process ends, which no lock file
 * survives.
 */
export async function claimFolder(folder: string): Promise<Claim | null> {
  const place = realpathSync(folder)
  if (process.platform === 'win32') return claimPipe(place)
  // Each has a name of its own: of two that start at once, none can take the other's away.
  const own = `claim-${randomBytes(4).toString('hex')}.sock`
  return withShortPath(place, `${own}.new`, way => claimAmongOthers(place, way, own))
}

/** Of several that start at the same moment, the one whose name comes first gets the folder. */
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
  // Nobody gets to see a socket that doesn't answer yet, and takes it for a dead one.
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
    // Left behind by a process that was killed.
    if (answer === null) rmSync(join(place, name), { force: true })
  }
  if (isLate) {
    claim.close()
    return null
  }
  isRunning = true
  return claim
}

/** Windows gives a name to one process only. */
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

/** Gives a way to the folder that is short enough for a socket of this name. */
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

/** Asks whose the folder is. Null when nobody lives there; who doesn't clearly refuse may. */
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
