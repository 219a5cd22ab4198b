import { listDownloads } from '@/core/db/accessors/downloads'
import { useLive } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { useScene } from '@/core/state/frozen'
import { files } from '@/platform/files'
import { audioRoot } from '@/playback/audio/offline-audio'
import { useDemo } from '@/scenes/demo'
import { transcriptBytes } from '@/transcripts/transcript-files'
import { liveStorageBytes, useStorageTotal } from '../settings/model/device-figures'
import { sizeText } from '../settings/model/setting-labels'
import { type StoragePart, storagePart } from './storage-parts'

export type StorageView = {
  total: string
  parts: readonly StoragePart[]
  /** What could be cleared away. */
  downloads: { count: number; bytes: number }
}

/** A new value of `refresh` makes it measure again, as every change of the downloads does. */
export function useStorageView(refresh: unknown): StorageView {
  const isScene = useScene()
  const own = useLive(['downloads'], [isScene, refresh], () => (isScene ? null : ownStorage()))
  const total = sizeText(useStorageTotal())
  const { parts } = useDemo(({ storage }) => storage)
  if (own) return own
  return {
    total,
    parts: parts.map(({ kind, bytes }) => storagePart(kind, bytes)),
    downloads: { count: 0, bytes: 0 },
  }
}

function ownStorage(): StorageView {
  const rows = listDownloads(db)
  const bytes = rows.reduce((sum, row) => sum + row.bytes, 0)
  const downloads = { count: rows.length, bytes }
  const audio = storagePart('audio', bytes)
  const rest = besidesAudio()
  if (!rest) return { total: sizeText(null), parts: [audio], downloads }
  return {
    total: sizeText(bytes + rest.transcripts + rest.others),
    parts: [
      audio,
      storagePart('transcripts', rest.transcripts),
      storagePart('others', rest.others),
    ],
    downloads,
  }
}

/**
 * Null when it can't be counted. The folder of the audio is left out: its files go a moment after
 * the rows that tell of them, and would be counted among the others until then.
 */
function besidesAudio(): { transcripts: number; others: number } | null {
  try {
    const all = liveStorageBytes()
    const audio = files.folderBytes(audioRoot())
    const transcripts = transcriptBytes()
    if (all === null || audio === null || transcripts === null) return null
    return { transcripts, others: all - audio - transcripts }
  } catch {
    return null
  }
}
