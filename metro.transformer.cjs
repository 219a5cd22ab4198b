const expo = require('@expo/metro-config/babel-transformer')

// The speech engine marks an import that is none of the bundler's business. This bundler knows the
// mark only with a blank in it.
module.exports = {
  ...expo,
  transform: ({ src, ...file }) =>
    expo.transform({ ...file, src: src.replaceAll('webpackIgnore:true', 'webpackIgnore: true') }),
}
