/** What a request gives as text. For anything else it is empty, which nothing here goes by. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
