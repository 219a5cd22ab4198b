// Filters of the speech points page.
export const CHOSEN = { context: '按类别筛选', aria: { pressed: true } }
export const NOT_CHOSEN = { context: '按类别筛选', aria: { pressed: false } }

// Groups of speech points.
export const KANSAI = { context: '关西腔' }
export const SHORT = { context: '口语缩约' }
export const SLANG = { context: '流行语' }
