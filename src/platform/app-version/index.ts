import Constants from 'expo-constants'

const { version, android } = Constants.expoConfig ?? {}

/** Version and build number, such as "1.0 (12)", or null if unknown. */
export const appVersion: string | null = version
  ? [version, android?.versionCode && `(${android.versionCode})`].filter(Boolean).join(' ')
  : null
