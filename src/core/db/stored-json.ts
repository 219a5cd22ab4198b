/** Parses stored JSON; undefined if it is invalid. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/**
 * Parses a stored object or array; null for anything else, so that one bad row costs only itself.
 */
export function parseObject(text: string): object | null {
  const value = parseJson(text)
  return typeof value === 'object' ? value : null
}
