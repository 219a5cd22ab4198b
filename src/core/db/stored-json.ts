/** A stored JSON value; undefined when the text is no JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** A stored record or list; null for anything else, so that one bad row costs only itself. */
export function parseObject(text: string): object | null {
  const value = parseJson(text)
  return typeof value === 'object' ? value : null
}
