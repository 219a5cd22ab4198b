const expo = require('@expo/metro-config/babel-transformer')

// onnxruntime-web marks an import that the bundler must leave alone. Metro only recognises
// that comment with a space in it.
module.exports = {
  ...expo,
  transform: ({ src, ...file }) =>
    expo.transform({ ...file, src: src.replaceAll('webpackIgnore:true', 'webpackIgnore: true') }),
}
