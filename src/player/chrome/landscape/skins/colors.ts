import type { Settings } from '@/core/settings/settings'

/** Both skins are light, even in the dark theme. */
export const SKINS = {
  komorebi: {
    colors: {
      text: '#2A221B',
      text2: '#6F6253',
      text3: '#8A7A66',
      kanjiRead: '#8A7A66',
      panel: '#EEEAE3',
      line: 'rgba(42, 34, 27, 0.1)',
    },
    played: 'rgba(42, 34, 27, 0.4)',
    track: 'rgba(42, 34, 27, 0.1)',
  },
  radio: {
    colors: {
      text: '#232220',
      text2: '#55534E',
      text3: '#8B8882',
      kanjiRead: '#77746E',
      panel: '#E6E3DD',
      line: 'rgba(35, 34, 32, 0.12)',
    },
    played: 'rgba(35, 34, 32, 0.45)',
    track: 'rgba(35, 34, 32, 0.08)',
  },
} satisfies Record<Settings['landscapeSkin'], object>
