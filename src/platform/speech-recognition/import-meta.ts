// The bundler replaces `import.meta` with this object, but defines it only for pages, not for
// workers.
Object.assign(globalThis, { __ExpoImportMetaRegistry: { url: location.href } })

export {}
