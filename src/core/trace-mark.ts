// Lets lower modules write to the startup trace, which belongs to `shell/`.

let note: ((mark: string) => void) | null = null

export function setTraceMark(next: (mark: string) => void): void {
  note = next
}

/** Adds a mark to the startup trace, if one is being recorded. */
export const traceMark = (mark: string): void => note?.(mark)
