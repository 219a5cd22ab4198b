// Line indexes count from 0. Only the stored data of articles counts sentences from 1: saved lines
// and words, reports, and the reading position.

export const sentenceNo = (index: number): number => index + 1

export const sentenceIndex = (no: number): number => Math.max(0, no - 1)
