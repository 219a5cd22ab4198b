// Where the app's makers are found. Both are settings of a build, and what would lead to one that
// isn't set is not shown.

/** The app's home page. Below it lie /privacy and /terms. */
export const HOME_URL = (process.env.EXPO_PUBLIC_HOME_URL ?? '').replace(/\/+$/, '')

/** The address that users write to. */
export const SUPPORT_MAIL = process.env.EXPO_PUBLIC_SUPPORT_MAIL ?? ''
