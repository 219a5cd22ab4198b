// Sign-in on another service's page, in a browser window over the app.

export type AuthResult =
  /** The redirect URL that the service opened, with its answer in it. */
  | { ok: true; url: string }
  /** `blocked`: the browser blocked the popup. */
  | { ok: false; code: 'cancelled' | 'blocked' }

export type AuthSession = {
  /** The URL to which the service must redirect. */
  redirectUrl: string
  /**
   * Opens the sign-in page. Call it directly in the tap handler, or the browser blocks the popup.
   * `signInUrl` may be a promise; if it rejects, the popup closes and `open` rejects too.
   */
  open(signInUrl: string | Promise<string>): Promise<AuthResult>
}
