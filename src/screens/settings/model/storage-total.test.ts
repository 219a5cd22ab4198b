import { beforeEach, expect, it, vi } from 'vitest'
import { sizeText } from '@/core/labels'
import { files } from '@/platform/files'
import { liveStorageBytes } from './storage-total'

vi.mock('expo-router', () => ({}))
vi.mock('@/platform/files', () => ({
  files: { documentsDir: 'documents', cacheDir: 'cache', folderBytes: vi.fn() },
}))

const folderBytes = vi.mocked(files.folderBytes)
beforeEach(() => {
  folderBytes.mockReset()
})

it("measures the app's storage, or returns null if it can't", () => {
  folderBytes.mockReturnValueOnce(2_000_000_000).mockReturnValueOnce(250_000_000)
  expect(sizeText(liveStorageBytes())).toBe('2.3 GB')
  folderBytes.mockReturnValueOnce(null).mockReturnValueOnce(860_000_000)
  expect(sizeText(liveStorageBytes())).toBe('860 MB')
  folderBytes.mockReturnValue(null)
  expect(sizeText(liveStorageBytes())).toBe('读不到')
  folderBytes.mockImplementation(() => {
    throw new Error('no access')
  })
  expect(sizeText(liveStorageBytes())).toBe('读不到')
})
