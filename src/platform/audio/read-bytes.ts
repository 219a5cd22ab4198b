/**
 * Reads a part of an audio file: at most `length` bytes from `offset`, fewer where the file, or
 * what is there of it, ends.
 */
export type ReadBytes = (offset: number, length: number) => Promise<Uint8Array>
