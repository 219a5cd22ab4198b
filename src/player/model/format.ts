import { twoDigits } from '@/core/labels'
import { speedNum } from '@/core/settings/speed'

/** "62:05" is an hour, two minutes and five seconds. */
export function clockOf(ms: number): string {
  const seconds = Math.floor(ms / 1000)
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`
}

export const speedText = (speed: number): string =>
  `${Number.isInteger(speed) ? speed.toFixed(1) : speedNum(speed)}×`
