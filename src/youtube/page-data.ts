// Finds its way through the data that pages of the site are made from.

/** What lies at a path of names, or undefined where it leads nowhere. */
export const at = (value: unknown, ...path: string[]): unknown =>
  path.reduce<unknown>((node, name) => (node as Record<string, unknown> | null)?.[name], value)

export const textAt = (value: unknown, ...path: string[]): string | undefined => {
  const text = at(value, ...path)
  return typeof text === 'string' ? text : undefined
}

export const listAt = (value: unknown, ...path: string[]): unknown[] => {
  const list = at(value, ...path)
  return Array.isArray(list) ? list : []
}

/** A text in one piece or in several. */
export const labelOf = (label: unknown): string =>
  textAt(label, 'simpleText') ??
  listAt(label, 'runs')
    .map(run => textAt(run, 'text') ?? '')
    .join('')
