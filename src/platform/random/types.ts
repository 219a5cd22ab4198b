/** Numbers that nobody can foretell, for secrets and ids. */
export type Random = {
  bytes(count: number): Uint8Array
}
