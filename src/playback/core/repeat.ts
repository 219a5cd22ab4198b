// How often a line can be played while repeating.

export const REPEAT_MIN = 2
export const REPEAT_MAX = 10
/** Repeats until the user moves on. */
export const REPEAT_LOOP = 'loop'
export const REPEAT_CHOICES = [2, 3, 4, 5, 6, 7, 8, 9, 10, REPEAT_LOOP] as const

export type RepeatCount = number | typeof REPEAT_LOOP

export const isRepeatCount = (value: unknown): value is RepeatCount =>
  REPEAT_CHOICES.some(choice => choice === value)
