import Constants from 'expo-constants'

const { version, android } = Constants.expoConfig ?? {}

/** The app's own version with its build number, such as "1.0 (12)"; null where it isn't known. */
export const appVersion: string | null = version
  ? [version, android?.versionCode && `(${android.versionCode})`].filter(Boolean).join(' ')
  : null
