/** What the walk needs of a browser. */
export type Browser = {
  open(address: string): Promise<void>
  reload(): Promise<void>
  /** As the user does with the browser's own button. */
  back(): Promise<void>
  /** Runs a function in the page, which gets and gives what JSON can hold. */
  run<Arg, Answer>(work: (arg: Arg) => Answer, arg: Arg): Promise<Awaited<Answer>>
  click(place: Place): Promise<void>
  /** Where the cursor is. */
  type(text: string): Promise<void>
  /** What the window shows, as PNG. */
  picture(): Promise<Uint8Array>
  close(): Promise<void>
}

export type Place = { x: number; y: number }

/** A large phone: MiniBrowser's window can't be as narrow as others. */
export const WINDOW = { width: 447, height: 852 }

/** A busy machine takes its time. */
export const PATIENCE = { timeout: 60_000, interval: 200 }
