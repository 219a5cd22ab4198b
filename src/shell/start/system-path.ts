// What the system asks the app to open, before the router sees it.

/** The sign-in hears its answer from the browser session that it opened. */
export const isAuthCallback = (path: string): boolean =>
  /^(tavolin:\/\/|\/)?auth\/callback([?#]|$)/.test(path)

/** The app was opened to take what another app shares, which doesn't come in the path. */
export const isShareLink = (path: string): boolean => /(^|[:/])dataUrl=/.test(path)

/** The path to open; none for the empty text. `initial`: the app was started with it. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string {
  // Who takes what these bring knows which page it belongs on.
  if (isAuthCallback(path) || isShareLink(path)) return initial ? '/' : ''
  return path
}
