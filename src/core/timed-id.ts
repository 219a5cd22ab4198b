/** Returns a unique id that begins with the time, so that ids sort by creation. */
export function timedId(time = Date.now()): string {
  const digits = Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36))
  return `${time.toString(36)}-${digits.join('')}`
}
