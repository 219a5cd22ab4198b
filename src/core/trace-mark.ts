// The trace of how the app starts belongs to the shell, and notes what modules below it do.

let note: ((mark: string) => void) | null = null

export function setTraceMark(next: (mark: string) => void): void {
  note = next
}

/** Says in the start-up trace, while that is being written, what begins here. */
export const traceMark = (mark: string): void => note?.(mark)
