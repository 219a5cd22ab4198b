/** For what the app can't read of itself or its device. */
export const UNKNOWN = '读不到'

const MB = 1_000_000
const GB = 1000 * MB

export function sizeText(bytes: number | null): string {
  if (bytes === null) return UNKNOWN
  if (bytes < GB) return `${Math.round(bytes / MB)} MB`
  return `${(Math.round(bytes / (GB / 10)) / 10).toFixed(1)} GB`
}
