/** A table with a row for each letter, followed by what belongs to it. */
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

/** Whether a letter is one of a list. */
export const isAnyOf = (letters: string, letter = ''): boolean =>
  letter !== '' && letters.includes(letter)
