/** What the account service answers when it doesn't do as asked. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    /** The app decides by this code what to tell the user. */
    readonly code: string,
    message: string = code,
  ) {
    super(message)
  }
}
