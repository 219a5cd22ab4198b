// Safely reads nested values from the untyped data of YouTube's pages.

/** Returns the value at a path of property names, or undefined if it doesn't exist. */
export const valueAt = (value: unknown, ...path: string[]): unknown =>
  path.reduce<unknown>((node, name) => (node as Record<string, unknown> | null)?.[name], value)

export const textAt = (value: unknown, ...path: string[]): string | undefined => {
  const text = valueAt(value, ...path)
  return typeof text === 'string' ? text : undefined
}

export const listAt = (value: unknown, ...path: string[]): unknown[] => {
  const list = valueAt(value, ...path)
  return Array.isArray(list) ? list : []
}

/** Joins a label, which is either a single text or several runs. */
export const labelOf = (label: unknown): string =>
  textAt(label, 'simpleText') ??
  listAt(label, 'runs')
    .map(run => textAt(run, 'text') ?? '')
    .join('')
