type GetToken = () => Promise<string | null>

let getToken: GetToken | null = null

/** Sets the function that returns the session's access token, renewed if it is about to expire. */
export function setAccessTokenGetter(get: GetToken): void {
  getToken = get
}

/**
 * Returns the signed-in user's token for the app's own services, or null if there is none. Never
 * rejects.
 */
export async function accessToken(): Promise<string | null> {
  try {
    return (await getToken?.()) ?? null
  } catch {
    return null
  }
}
