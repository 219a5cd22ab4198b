import { type DownloadHooks, downloadHooks } from './download-hooks'

/** Installs the hooks that a test needs; the others do nothing. */
export const installDownloadHooks = (given: Partial<DownloadHooks> = {}): void =>
  downloadHooks.resolve({
    inUse: () => [],
    downloaded: async () => {},
    refreshAudioUrl: async () => {},
    ...given,
  })
