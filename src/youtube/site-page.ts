import { getText } from '@/core/net/get-text'

/** Without it, whoever comes from Europe for the first time is sent to a page about cookies. */
const CONSENT = 'SOCS=CAE='

/** The text of a page of the site. */
export const getSitePage = async (url: string): Promise<string> =>
  (await getText(url, { headers: { cookie: CONSENT } })).text
