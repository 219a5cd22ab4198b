/** Developer pages that open inside the normal app, with the user's data. */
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

const OUTSIDE_APP = new RegExp(`^/dev/(?!(${IN_APP.join('|')})$)`)

/** Whether a page opens the storage itself. Some of these pages test how opening fails. */
export const opensStorageItself = (pathname: string): boolean => OUTSIDE_APP.test(pathname)
