import { HOME_URL } from './home'

/** How the app, and its server on its behalf, introduce themselves to the web. */
export const USER_AGENT = `Mozilla/5.0 (compatible; Tavolin/0.1${HOME_URL && `; +${HOME_URL}`})`
