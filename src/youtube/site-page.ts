import { getText } from '@/core/net/get-text'

/**
 * Consent cookie. Without it, first-time visitors from Europe are redirected to a cookie banner.
 */
const CONSENT = 'SOCS=CAE='

/** Returns the HTML of a YouTube page. */
export const getSitePage = async (url: string): Promise<string> =>
  (await getText(url, { headers: { cookie: CONSENT } })).text
