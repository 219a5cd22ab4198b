// Positions of the rows in a virtualised transcript. Heights are measured for rows that were
// rendered, and estimated for the others.

export type RowPosition = { top: number; height: number }

export type RowPositions = {
  count: number
  /** Stores a row's height. Returns false if it hasn't changed. */
  measured(row: number, height: number): boolean
  /** Returns a row's position, relative to the first row. */
  of(row: number): RowPosition
  /** Returns the row at a position. */
  at(top: number): number
}

export function createRowPositions(count: number, guess: (row: number) => number): RowPositions {
  const heights: number[] = []
  const tops = [0]

  const heightOf = (row: number) => {
    heights[row] ??= guess(row)
    return heights[row]
  }
  function topOf(row: number): number {
    while (tops.length <= row) tops.push(tops.at(-1)! + heightOf(tops.length - 1))
    return tops[row]!
  }

  return {
    count,
    measured(row, height) {
      if (heights[row] === height) return false
      heights[row] = height
      tops.length = Math.min(tops.length, row + 1)
      return true
    },
    of: row => ({ top: topOf(row), height: heightOf(row) }),
    at(top) {
      let row = 0
      while (row < count - 1 && topOf(row + 1) <= top) row++
      return row
    },
  }
}
