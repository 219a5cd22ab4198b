import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Socket } from 'node:net'

type Handle = (request: IncomingMessage, response: ServerResponse) => void

/** With more requests waiting than this, the server stops reading from the connection. */
const MAX_WAITING = 10

/**
 * Handles one request per connection at a time. Browsers wait for the response anyway, but other
 * clients can pipeline thousands of requests, whose responses would all be in memory at once.
 */
export function oneRequestPerConnection(handle: Handle): Handle {
  const waiting = new WeakMap<Socket, (() => void)[]>()

  function queueOf(socket: Socket) {
    const queue: (() => void)[] = []
    waiting.set(socket, queue)
    // Node resumes reading after each response.
    socket.on('resume', () => {
      if (queue.length > MAX_WAITING) socket.pause()
    })
    return queue
  }

  return (request, response) => {
    const { socket } = request
    const queue = waiting.get(socket) ?? queueOf(socket)
    const begin = () => {
      response.once('close', () => setImmediate(next))
      handle(request, response)
    }
    const next = () => {
      queue.shift()
      if (socket.destroyed) queue.length = 0
      else if (queue.length <= MAX_WAITING) socket.resume()
      queue[0]?.()
    }
    queue.push(begin)
    if (queue.length === 1) begin()
    else if (queue.length > MAX_WAITING) socket.pause()
  }
}
