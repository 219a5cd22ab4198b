// Puts the app's faces into the Android project whenever Expo makes it anew.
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
