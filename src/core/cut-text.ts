/** The first `maxUnits` UTF-16 units of a text, less one where they would end in half a character. */
export function cutText(text: string, maxUnits: number): string {
  const endsInHalf = text.length > maxUnits && /[\uD800-\uDBFF]/.test(text[maxUnits - 1] ?? '')
  return text.slice(0, endsInHalf ? maxUnits - 1 : maxUnits)
}
