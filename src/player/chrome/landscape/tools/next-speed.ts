const SPEEDS = [0.5, 0.75, 0.9, 1, 1.25, 1.5]

/** The next faster of a few speeds, and after the fastest the slowest. */
export const nextSpeed = (speed: number): number =>
  SPEEDS.find(faster => faster > speed + 0.001) ?? SPEEDS[0]!
