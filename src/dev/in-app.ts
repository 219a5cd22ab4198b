/** Developer pages that are opened inside the app as its users have it. */
const IN_APP = [
  'db',
  'core',
  'e1',
  'e3',
  'k4',
  'net',
  'save-test',
  'screens',
  'sample-h22',
] as const

export type InApp = (typeof IN_APP)[number]

const ALONE = new RegExp(`^/dev/(?!(${IN_APP.join('|')})$)`)

/** Opened by their address, all others open the storage themselves, also in ways that must fail. */
export const standsAlone = (pathname: string): boolean => ALONE.test(pathname)
