import { createHash } from 'node:crypto'
import { CHANNEL } from '@/platform/own-page/channel'
import { SCENE_HTML } from '@/player/chrome/landscape/typewriter/scene'

/** Browsers know a script that stands in a page, and not in a file, by its digest. */
const digestsOf = (html: string) =>
  [...html.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(
    ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  )

// Only the app's own scripts run, whatever a feed, a book or a page from elsewhere brings. What
// isn't a script may come from anywhere: pictures and sound of feeds, videos, speech models, and
// the accounts where another service has them.
const POLICY = {
  'default-src': "'self'",
  // The page in a frame that the player brings along comes under the same rules.
  'script-src': ["'self'", "'wasm-unsafe-eval'", ...digestsOf(CHANNEL + SCENE_HTML)].join(' '),
  'worker-src': "'self'",
  'style-src': "'self' 'unsafe-inline'",
  'font-src': "'self' data: blob:",
  'img-src': '* data: blob:',
  'media-src': '* data: blob:',
  'connect-src': '* data: blob:',
  'frame-src': '*',
  'object-src': "'none'",
  'base-uri': "'none'",
  'form-action': "'none'",
  'frame-ancestors': "'none'",
}

/** What browsers have to know of the app's pages. */
export const PAGE_HEADERS = {
  'content-security-policy': Object.entries(POLICY)
    .map(([name, sources]) => `${name} ${sources}`)
    .join('; '),
  // The address of a page tells what its user studies.
  'referrer-policy': 'same-origin',
}
