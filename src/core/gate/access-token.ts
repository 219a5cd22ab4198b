type GetToken = () => Promise<string | null>

let getToken: GetToken | null = null

/** The account installs here what gives its session's token, renewed when it is about to end. */
export function setAccessToken(get: GetToken): void {
  getToken = get
}

/**
 * The signed-in user's token for the app's own services, or null when there is none to be had.
 * Never fails.
 */
export async function accessToken(): Promise<string | null> {
  try {
    return (await getToken?.()) ?? null
  } catch {
    return null
  }
}
