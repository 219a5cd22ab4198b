import type { ColorToken } from '@/design/theme'

/** Of downloaded audio, the transcription engine and transcripts. */
export const STORAGE_TONES = ['text', 'text3', 'highlight'] as const satisfies ColorToken[]

export type StoragePart = {
  label: string
  /** The size as it is shown. */
  value: string
  bytes: number
  tone: ColorToken
}

/** Whole percentages of the sum. */
export function storageShares(bytes: readonly number[]): number[] {
  const sum = bytes.reduce((total, each) => total + each, 0)
  return bytes.map(each => (sum === 0 ? 0 : Math.round((each / sum) * 100)))
}
