// Signing in on another service's page, in a browser window over the app.

export type AuthReply =
  /** The address to which the service sent the user back, with its answer in it. */
  | { ok: true; url: string }
  /** `blocked`: the browser did not let the window open. */
  | { ok: false; code: 'cancelled' | 'blocked' }

export type AuthSession = {
  /** Where the service must send the user back to. */
  redirectUrl: string
  /**
   * Call it directly from the tap, or the browser blocks the window. The address may still be
   * on its way; when that fails, the window closes and the failure is passed on.
   */
  open(signInUrl: string | Promise<string>): Promise<AuthReply>
}
