/**
 * For the next minutes, timers and the processor go on although the app isn't in front. Whoever
 * has something go on for longer says so again meanwhile, as often as they like.
 */
export type StayAwake = () => void
