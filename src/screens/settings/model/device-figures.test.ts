import { beforeEach, expect, it, vi } from 'vitest'
import { sizeText } from '@/core/labels'
import { files } from '@/platform/files'
import { liveStorageBytes, shownFigure } from './device-figures'

vi.mock('expo-router', () => ({}))
vi.mock('@/platform/app-version', () => ({ appVersion: null }))
vi.mock('@/platform/files', () => ({
  files: { documentsDir: 'documents', cacheDir: 'cache', folderBytes: vi.fn() },
}))

const folderBytes = vi.mocked(files.folderBytes)
beforeEach(() => {
  folderBytes.mockReset()
})

const LIVE = { isFrozen: false, isScene: false }
const SCENE = { isFrozen: false, isScene: true }
const CAPTURE = { isFrozen: true, isScene: true }

it.each([
  ['the own figure in live mode', LIVE, 5, 5],
  ["nothing for an unknown one, as the designed one isn't the user's", LIVE, null, null],
  ['the own figure in a scene', SCENE, 5, 5],
  ['the designed one where a scene lacks it', SCENE, null, 9],
  ['the designed one in every capture', CAPTURE, 5, 9],
])('shows %s', (_, mode, own, shown) => {
  expect(shownFigure(own, 9, mode)).toBe(shown)
})

it("counts what the app stores, and says when it can't", () => {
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
