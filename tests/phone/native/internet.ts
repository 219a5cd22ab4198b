import { moduleOf, SharedObject } from './expo'

export const NOT_REACHED = 'Unable to resolve host'

/** What the phone reaches, by its addresses. */
export class Internet {
  #files: Readonly<Record<string, Uint8Array>>
  constructor(files: Readonly<Record<string, Uint8Array>>) {
    this.#files = files
  }
  get(url: string): Uint8Array {
    const file = this.#files[url]
    if (!file) throw new Error(`${NOT_REACHED} of ${url}`)
    return file
  }
}

export function fetchFrom(internet: Internet) {
  class NativeResponse extends SharedObject {
    _rawHeaders: [string, string][] = []
    status = 200
    statusText = 'OK'
    redirected = false
    url = ''
    content = new Uint8Array()
    async startStreaming() {
      return this.content
    }
  }
  class NativeRequest extends SharedObject {
    #response: NativeResponse
    constructor(response: NativeResponse) {
      super()
      this.#response = response
    }
    async start(url: string) {
      Object.assign(this.#response, { url, content: internet.get(url) })
    }
    cancel() {}
  }
  return { ExpoFetchModule: moduleOf({ NativeRequest, NativeResponse }) }
}
