import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Socket } from 'node:net'

type Handle = (request: IncomingMessage, response: ServerResponse) => void

/** Beyond these, no more is read from a connection. */
const MOST_WAITING = 10

/**
 * Gives each connection one request at a time. Browsers wait for an answer anyway; but anybody may
 * send thousands of requests at once, whose answers would all lie in memory until the first is out.
 */
export function inTurn(handle: Handle): Handle {
  const waiting = new WeakMap<Socket, (() => void)[]>()

  function queueOf(socket: Socket) {
    const queue: (() => void)[] = []
    waiting.set(socket, queue)
    // Node reads on after each answer.
    socket.on('resume', () => {
      if (queue.length > MOST_WAITING) socket.pause()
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
      else if (queue.length <= MOST_WAITING) socket.resume()
      queue[0]?.()
    }
    queue.push(begin)
    if (queue.length === 1) begin()
    else if (queue.length > MOST_WAITING) socket.pause()
  }
}
