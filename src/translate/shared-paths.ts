// What the app and its server agree on about shared translations.

export const LOOKUP_PATH = '/mt/v1/lookup'
export const STORE_PATH = '/mt/v1/store'
/** Lines in one upload. */
export const STORE_MAX = 200
