const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

config.resolver.assetExts.push('wasm', 'dat', 'txt', 'woff2')

// SQLite's package starts workers of its own, which the app never uses; bundled, their
// addresses would not resolve.
const resolveDefault = config.resolver.resolveRequest
config.resolver.resolveRequest = (context, name, platform) => {
  if (name.endsWith('sqlite3-worker1-promiser.mjs')) return { type: 'empty' }
  return (resolveDefault ?? context.resolveRequest)(context, name, platform)
}

// Chinese as it is, not as escapes: the scripts are served as UTF-8, and a good part of them is text.
config.transformer.minifierConfig.output.ascii_only = false

// Its value is built in, so a build with developer pages must not take files from one without.
config.cacheVersion = `diag:${process.env.EXPO_PUBLIC_DIAG ?? ''}`

module.exports = config
