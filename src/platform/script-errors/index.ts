import type { ScriptErrors } from './types'

export const scriptErrors: ScriptErrors = {
  listen(listener) {
    const handle = ErrorUtils.getGlobalHandler()
    ErrorUtils.setGlobalHandler((error, isFatal) => {
      try {
        listener(isFatal === true)
      } finally {
        handle(error, isFatal)
      }
    })
  },
  intercept(isHandled) {
    const handle = ErrorUtils.getGlobalHandler()
    ErrorUtils.setGlobalHandler((error, isFatal) => {
      if (!isHandled(error)) handle(error, isFatal)
    })
  },
}
