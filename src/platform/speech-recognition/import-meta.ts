// The bundler puts this object in the place of `import.meta`, and defines it for pages alone.
Object.assign(globalThis, { __ExpoImportMetaRegistry: { url: location.href } })

export {}
