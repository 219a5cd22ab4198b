import { http } from '@/platform/http'
import { type BrowserFiles, browserFiles } from './browser-files'

export const files: BrowserFiles = browserFiles((url, init) => http.fetch(url, init))
