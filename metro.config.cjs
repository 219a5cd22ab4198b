const { getDefaultConfig } = require('expo/metro-config')
const { tokensVersion } = require('./scripts/steps/tokens-version.cjs')

const config = getDefaultConfig(__dirname)

config.resolver.assetExts.push('wasm', 'dat', 'txt', 'woff2')

// Half the size of the one that also uses graphics cards.
const SPEECH_ENGINE = 'onnxruntime-web/wasm'
config.transformer.babelTransformerPath = require.resolve('./metro.transformer.cjs')

// SQLite's package starts workers of its own, which the app never uses; bundled, their
// addresses would not resolve.
const resolveDefault = config.resolver.resolveRequest
config.resolver.resolveRequest = (context, name, platform) => {
  if (name.endsWith('sqlite3-worker1-promiser.mjs')) return { type: 'empty' }
  // The phrase cutter has it for texts in HTML, which the app never gives it: half a megabyte.
  if (name === 'linkedom') return { type: 'empty' }
  if (name === './createMemoryHistory') {
    return { type: 'sourceFile', filePath: `${__dirname}/src/nav/browser-history.ts` }
  }
  const wanted = name === 'onnxruntime-web/webgpu' ? SPEECH_ENGINE : name
  return (resolveDefault ?? context.resolveRequest)(context, wanted, platform)
}

// Chinese as it is, not as escapes: the scripts are served as UTF-8, and a good part of them is text.
config.transformer.minifierConfig.output.ascii_only = false
// Browsers compile functions in brackets while the script still arrives, and all modules are such.
config.transformer.minifierConfig.output.wrap_func_args = true

process.env.EXPO_PUBLIC_TOKENS_VERSION = tokensVersion(__dirname)

// Their values are built in, so a build with other ones must not take files from this one.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
config.cacheVersion = JSON.stringify(settings.sort())

module.exports = config
