/** Cryptographically secure random numbers, for secrets and ids. */
export type Random = {
  bytes(count: number): Uint8Array
}
