/**
 * Reads part of an audio file: `length` bytes from `offset`, or fewer if the file, or what has
 * arrived of it, ends before that.
 */
export type ReadBytes = (offset: number, length: number) => Promise<Uint8Array>
