/** The choices for how many days to keep shadowing recordings. */
export const SHADOW_KEEP_DAYS = [7, 15, 30] as const
export type ShadowKeepDays = (typeof SHADOW_KEEP_DAYS)[number]
