// Handles URLs that the system asks the app to open, before the router sees them.

/** Whether this is the redirect after a sign-in, which the sign-in handles itself. */
export const isAuthCallback = (path: string): boolean =>
  /^(tavolin:\/\/|\/)?auth\/callback([?#]|$)/.test(path)

/** Whether another app has shared something, which doesn't come in the path. */
export const isShareLink = (path: string): boolean => /(^|[:/])dataUrl=/.test(path)

/** Returns the path to open, or ''. `initial` means that the app was started with it. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string {
  // The code that handles these opens the right page itself.
  if (isAuthCallback(path) || isShareLink(path)) return initial ? '/' : ''
  return path
}
