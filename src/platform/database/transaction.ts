/**
 * Returns a `transaction` function that can be nested. Android and browser share it, so that an
 * inner transaction means the same on both.
 */
export function nestingTransactions(exec: (sql: string) => void) {
  let depth = 0
  return function transaction<T>(work: () => T): T {
    const savepoint = `level_${depth}`
    const [begin, commit, rollback] =
      depth === 0
        ? ['BEGIN', 'COMMIT', 'ROLLBACK']
        : [
            `SAVEPOINT ${savepoint}`,
            `RELEASE ${savepoint}`,
            `ROLLBACK TO ${savepoint}; RELEASE ${savepoint}`,
          ]
    exec(begin)
    depth++
    try {
      const result = work()
      exec(commit)
      return result
    } catch (error) {
      try {
        exec(rollback)
      } catch {
        // SQLite has already rolled back by itself, as it does when the disk is full.
      }
      throw error
    } finally {
      depth--
    }
  }
}
