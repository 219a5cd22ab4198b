/** Parses a table whose rows are a letter followed by its values. */
export const readRows = (rows: string): Map<string, readonly string[]> =>
  new Map(
    rows
      .trim()
      .split('\n')
      .map(row => {
        const [letter, ...rest] = row.trim().split(' ')
        return [letter!, rest]
      }),
  )

/** Whether `letters` contains the letter. */
export const isAnyOf = (letters: string, letter = ''): boolean =>
  letter !== '' && letters.includes(letter)
