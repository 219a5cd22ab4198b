/** Of the app's one database. It stands alone, for the start reads the file before other code is there. */
export const DATABASE_NAME = 'tavolin.db'
