import { hash } from 'node:crypto'
import { CHANNEL } from '@/platform/sandboxed-page/channel'
import { SCENE_HTML } from '@/player/chrome/landscape/typewriter/scene'

/** Returns the digest of each inline script, by which a Content Security Policy can allow it. */
const digestsOf = (html: string) =>
  [...html.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(
    ([, script = '']) => `'sha256-${hash('sha256', script, 'base64')}'`,
  )

// Content Security Policy. Only the app's own scripts run, whatever a feed, a book or an article
// contains. Images, audio, videos, speech models and the hosted account service may be anywhere.
const POLICY = {
  'default-src': "'self'",
  // The player shows this HTML in an `srcdoc` iframe, which inherits the policy.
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

/** Security headers of the app's HTML pages. */
export const PAGE_HEADERS = {
  'content-security-policy': Object.entries(POLICY)
    .map(([name, sources]) => `${name} ${sources}`)
    .join('; '),
  // The URL of a page reveals what its user studies.
  'referrer-policy': 'same-origin',
}
