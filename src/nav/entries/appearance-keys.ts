/** The controls of the appearance card; `scrim` is drawn by the sheet around it. */
export const APPEARANCE_KEYS = {
  close: 'appearance.close',
  jpScale: 'appearance.jpScale',
  brightness: 'appearance.brightness',
  zhHelp: 'appearance.zhHelp',
  /** The four choices for the Chinese line. */
  zh: [
    'appearance.zh.off',
    'appearance.zh.masked',
    'appearance.zh.afterCue',
    'appearance.zh.always',
  ],
  theme: ['appearance.theme.system', 'appearance.theme.dark'],
  scrim: 'appearance.scrim',
} as const
