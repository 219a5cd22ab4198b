/** What a browser tab remembers over reloads. A phone has none, nor has who stores nothing. */
export function tabStorage(): Storage | undefined {
  try {
    return globalThis.sessionStorage
  } catch {
    return undefined
  }
}
