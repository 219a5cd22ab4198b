import { File, Paths } from 'expo-file-system'
import { getLocales } from 'expo-localization'
import { AppState } from 'react-native'
import type { Languages } from './types'

const shown = new File(Paths.document, 'shown-language.txt')

export const languages: Languages = {
  follow(listener) {
    const tell = () => listener(getLocales().map(locale => locale.languageTag))
    tell()
    // The choice is made in the phone's settings, so never while the app is in front.
    AppState.addEventListener('change', state => {
      if (state === 'active') tell()
    })
  },
  keepShown: lang => shown.write(lang),
  lastShown: () => (shown.exists ? shown.textSync() : null),
}
