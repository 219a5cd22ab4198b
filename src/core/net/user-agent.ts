import { HOME_URL } from './home'

/** User agent of the app, and of its server when that fetches on its behalf. */
export const USER_AGENT = `Mozilla/5.0 (compatible; Tavolin/0.1${HOME_URL && `; +${HOME_URL}`})`
