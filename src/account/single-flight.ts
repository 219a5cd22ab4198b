/**
 * Single flight: calls made while `work` is running share its promise. `forget` makes the next call
 * start a new run, as is necessary when the account has changed.
 */
export function singleFlight<Args extends unknown[], Result>(
  work: (...args: Args) => Promise<Result>,
) {
  let running: Promise<Result> | null = null
  return {
    run(...args: Args): Promise<Result> {
      if (running) return running
      const started = work(...args).finally(() => {
        if (running === started) running = null
      })
      running = started
      return started
    },
    forget() {
      running = null
    },
    /** Resolves once nothing is running. Never rejects. */
    async idle(): Promise<void> {
      await running?.catch(() => {})
    },
  }
}
