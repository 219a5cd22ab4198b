export type MarkedPart = { text: string; hit: boolean }

/** Splits a text around the first occurrence of each part, ignoring parts that overlap others. */
export function markedParts(text: string, parts: readonly string[]): MarkedPart[] {
  const hits: { from: number; to: number }[] = []
  for (const part of parts.map(part => part.trim())) {
    const from = part ? text.indexOf(part) : -1
    const to = from + part.length
    if (from >= 0 && hits.every(hit => to <= hit.from || from >= hit.to)) hits.push({ from, to })
  }
  hits.sort((a, b) => a.from - b.from)
  const cuts = hits.flatMap(({ from, to }, i) => [
    { text: text.slice(hits[i - 1]?.to ?? 0, from), hit: false },
    { text: text.slice(from, to), hit: true },
  ])
  return [...cuts, { text: text.slice(hits.at(-1)?.to ?? 0), hit: false }].filter(cut => cut.text)
}
