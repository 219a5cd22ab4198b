// The protocol for shared translations, used by the app and its server.

export const LOOKUP_PATH = '/mt/v1/lookup'
export const STORE_PATH = '/mt/v1/store'
/** Maximum number of lines in one upload. */
export const STORE_MAX = 200
