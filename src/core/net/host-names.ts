/** The host of an address in lower case, or null when it has none. */
export function hostOf(url: string): string | null {
  try {
    return new URL(url).hostname.toLowerCase().replace(/\.$/, '') || null
  } catch {
    return null
  }
}

/** Whether the host, or a domain that it belongs to, is on the list. */
export const isOnHosts = (host: string, hosts: readonly string[]): boolean =>
  hosts.some(listed => host === listed || host.endsWith(`.${listed}`))
