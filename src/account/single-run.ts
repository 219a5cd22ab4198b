/**
 * Work that runs once at a time: whoever asks while it runs gets that run's result. `forget` lets
 * the next one start anew, as it must when the account has changed in the meantime.
 */
export function singleRun<Args extends unknown[], Result>(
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
    /** Resolves once nothing runs; never rejects. */
    async idle(): Promise<void> {
      await running?.catch(() => {})
    },
  }
}
