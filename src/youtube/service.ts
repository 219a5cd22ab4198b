import { getText } from '@/core/net/get-text'
import type { serviceRequest } from './clients'

/** Calls YouTube's internal API and parses the response. Rejects if the request is refused. */
export async function askService({
  url,
  ...request
}: ReturnType<typeof serviceRequest>): Promise<unknown> {
  const { text } = await getText(url, request)
  return JSON.parse(text)
}
