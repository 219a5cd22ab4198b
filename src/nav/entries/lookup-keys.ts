/** The controls of the word card; `scrim` is drawn by the sheet around it. */
export const LOOKUP_KEYS = {
  speak: 'lookup.speak',
  close: 'lookup.close',
  save: 'lookup.save',
  scrim: 'lookup.scrim',
} as const
