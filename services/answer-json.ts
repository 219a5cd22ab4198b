import type { ServerResponse } from 'node:http'
import { MemoryBudgetExceeded, memoryBudgetFor } from './memory-budget'

export function answerJson(response: ServerResponse, status: number, body: unknown): true {
  const bytes = Buffer.from(JSON.stringify(body))
  if (!memoryBudgetFor(response)(bytes.length)) throw new MemoryBudgetExceeded()
  response.writeHead(status, { 'content-type': 'application/json' }).end(bytes)
  return true
}

/** Responds with an error. The app recognises it by the code in `error`. */
export const refuse = (response: ServerResponse, status: number, error: string): true =>
  answerJson(response, status, { error })
