import type { ServerResponse } from 'node:http'
import { NoRoom, roomFor } from './room'

export function answerJson(response: ServerResponse, status: number, body: unknown): true {
  const bytes = Buffer.from(JSON.stringify(body))
  if (!roomFor(response)(bytes.length)) throw new NoRoom()
  response.writeHead(status, { 'content-type': 'application/json' }).end(bytes)
  return true
}
