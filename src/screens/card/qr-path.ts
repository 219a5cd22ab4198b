import { encode } from 'uqr'

/** A QR code: its dark modules as one path, each a unit wide, and how many stand side by side. */
export function qrOf(text: string): { path: string; side: number } {
  const { data, size } = encode(text, { ecc: 'M', border: 0 })
  const rows = data.map(row => row.map(isDark => (isDark ? '#' : ' ')).join(''))
  const path = rows.flatMap((row, y) =>
    Array.from(row.matchAll(/#+/g), ({ index, 0: { length } }) => {
      return `M${index} ${y}h${length}v1h${-length}z`
    }),
  )
  return { path: path.join(''), side: size }
}
