/** In a module of its own, because the start reads this file before other code is loaded. */
export const DATABASE_NAME = 'tavolin.db'
