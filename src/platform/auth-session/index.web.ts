import type { AuthReply, AuthSession } from './types'

// The page at the redirect address sends that address over this channel, which only pages of our
// own origin can reach. It can't use its opener: sign-in pages may cut the tie to it with a
// Cross-Origin-Opener-Policy.
const CHANNEL = 'auth-callback'
const REDIRECT_URL = `${location.origin}/auth/callback.html`

const LOOK_EVERY_MS = 500

export const authSession: AuthSession = {
  redirectUrl: REDIRECT_URL,
  async open(signInUrl) {
    const popup = window.open('', '', 'popup,width=480,height=720')
    if (!popup) return { ok: false, code: 'blocked' }
    const channel = new BroadcastChannel(CHANNEL)
    let looking: ReturnType<typeof setInterval> | undefined
    const reply = new Promise<AuthReply>(resolve => {
      channel.onmessage = message => resolve({ ok: true, url: String(message.data) })
      let looksClosed = false
      looking = setInterval(() => {
        // A window whose tie was cut says that it is closed, but the user is still over there.
        const isClosed = popup.closed && document.hasFocus()
        // The second look leaves time for the address of a window that closed itself.
        if (isClosed && looksClosed) resolve({ ok: false, code: 'cancelled' })
        looksClosed = isClosed
      }, LOOK_EVERY_MS)
    })
    try {
      const opened = Promise.resolve(signInUrl).then(url => popup.location.replace(url))
      return await Promise.race([reply, opened.then(() => reply)])
    } finally {
      clearInterval(looking)
      channel.close()
      popup.close()
    }
  },
}
