import { listDownloads } from '@/core/db/accessors/downloads'
import { useLive } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { localMediaDir } from '@/core/files/media-file'
import { sizeText } from '@/core/labels'
import { useAudioRemovals } from '@/downloads/download-jobs'
import { audioRoot } from '@/downloads/offline-audio'
import { files } from '@/platform/files'
import { transcriptBytes } from '@/transcripts/transcript-files'
import { liveStorageBytes } from '../settings/model/storage-total'
import { type StoragePart, storagePart } from './storage-parts'

export type StorageView = {
  total: string
  parts: readonly StoragePart[]
  /** Downloads that can be deleted. */
  downloads: { count: number; bytes: number }
}

/** Measures the storage. Repeats it when `refreshKey` or the downloads change. */
export function useStorageView(refreshKey: unknown): StorageView {
  const removals = useAudioRemovals(({ count }) => count)
  return useLive(['downloads'], [refreshKey, removals], storageNow)
}

function storageNow(): StorageView {
  const rows = listDownloads(db)
  const bytes = rows.reduce((sum, row) => sum + row.bytes, 0)
  const downloads = { count: rows.length, bytes }
  const disk = readDiskUsage()
  if (!disk) return { total: sizeText(null), parts: [storagePart('audio', bytes)], downloads }
  const audio = Math.max(bytes, disk.audio)
  const { transcripts, local } = disk
  const total = Math.max(disk.all, audio + transcripts + local)
  return {
    total: sizeText(total),
    parts: [
      storagePart('audio', audio),
      storagePart('transcripts', transcripts),
      ...(local > 0 ? [storagePart('local', local)] : []),
      storagePart('others', total - audio - transcripts - local),
    ],
    downloads,
  }
}

/** Returns null if the sizes are unavailable. */
function readDiskUsage() {
  try {
    const all = liveStorageBytes()
    const audio = files.folderBytes(audioRoot())
    const transcripts = transcriptBytes()
    const local = files.folderBytes(localMediaDir())
    if (all === null || audio === null || transcripts === null || local === null) return null
    return { all, audio, transcripts, local }
  } catch {
    return null
  }
}
