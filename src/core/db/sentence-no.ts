// Every line counts from 0. Only what is stored of an article counts its sentences from 1: its saved
// lines and words, the reports on them, and how far the user is.

export const sentenceNo = (index: number): number => index + 1

export const sentenceIndex = (no: number): number => Math.max(0, no - 1)
