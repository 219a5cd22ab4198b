/** A point of the demo world's quick review by what it says. */
export const demoKey = ({ cat, text, to }: { cat: string; text: string; to: string }): string =>
  [cat, text, to].join('|')
