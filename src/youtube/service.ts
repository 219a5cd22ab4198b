import { getText } from '@/core/net/get-text'
import type { serviceRequest } from './clients'

/** The answer to one of the site's own clients. Rejects where it refuses. */
export async function askService({
  url,
  ...request
}: ReturnType<typeof serviceRequest>): Promise<unknown> {
  const { text } = await getText(url, request)
  return JSON.parse(text)
}
