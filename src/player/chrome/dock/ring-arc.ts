// The ring's viewBox is 68 by 68.
const CENTRE = 34
export const RADIUS = 30

/** Returns the SVG path of one of `count` segments of the ring, clockwise from the top. */
export function ringArc(index: number, count: number): string {
  const gap = count === 2 ? 4 : 5
  const step = 360 / count
  const isLarge = step - 2 * gap > 180
  const start = pointAt(index * step + gap)
  const end = pointAt((index + 1) * step - gap)
  return `M${start} A${RADIUS} ${RADIUS} 0 ${isLarge ? 1 : 0} 1 ${end}`
}

function pointAt(degrees: number): string {
  const angle = (degrees * Math.PI) / 180
  return `${round(CENTRE + RADIUS * Math.sin(angle))} ${round(CENTRE - RADIUS * Math.cos(angle))}`
}

const round = (length: number) => Math.round(length * 100) / 100
