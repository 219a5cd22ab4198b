// Expo config plugin: adds the app's fonts whenever Expo generates the Android project.
const { join } = require('node:path')
const { withDangerousMod } = require('expo/config-plugins')

module.exports = config =>
  withDangerousMod(config, [
    'android',
    async config => {
      const { writePhoneFaces } = await import('./phone-faces.mjs')
      await writePhoneFaces(
        join(config.modRequest.platformProjectRoot, 'app/src/main/assets/fonts'),
      )
      return config
    },
  ])
