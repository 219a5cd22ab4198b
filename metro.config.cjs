const { getDefaultConfig } = require('expo/metro-config')

const config = getDefaultConfig(__dirname)

config.resolver.assetExts.push('wasm', 'dat')

// SQLite's package starts workers of its own, which the app never uses; bundled, their
// addresses would not resolve.
const resolveDefault = config.resolver.resolveRequest
config.resolver.resolveRequest = (context, name, platform) => {
  if (name.endsWith('sqlite3-worker1-promiser.mjs')) return { type: 'empty' }
  return (resolveDefault ?? context.resolveRequest)(context, name, platform)
}

module.exports = config
