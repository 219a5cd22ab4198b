import { openAuthSessionAsync } from 'expo-web-browser'
import type { AuthSession } from './types'

const REDIRECT_URL = 'tavolin://auth/callback'

export const authSession: AuthSession = {
  redirectUrl: REDIRECT_URL,
  async open(signInUrl) {
    const result = await openAuthSessionAsync(await signInUrl, REDIRECT_URL)
    return result.type === 'success'
      ? { ok: true, url: result.url }
      : { ok: false, code: 'cancelled' }
  },
}
