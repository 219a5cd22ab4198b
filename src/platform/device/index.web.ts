import type { Device } from './types'

// The order matters: Edge also calls itself Chrome, and Chrome calls itself Safari.
const BROWSERS: [RegExp, string][] = [
  [/Edg/, 'Edge'],
  [/Firefox/, 'Firefox'],
  [/Chrom/, 'Chrome'],
  [/Safari/, 'Safari'],
]
const SYSTEMS: [RegExp, string][] = [
  [/Android/, 'Android'],
  [/iPhone|iPad/, 'iOS'],
  [/Windows/, 'Windows'],
  [/Mac OS/, 'Mac'],
  [/Linux/, 'Linux'],
]

const nameIn = (names: [RegExp, string][]) =>
  names.find(([pattern]) => pattern.test(globalThis.navigator?.userAgent ?? ''))?.[1]

export const device: Device = {
  name: [nameIn(BROWSERS), nameIn(SYSTEMS)].filter(Boolean).join(' · '),
}
