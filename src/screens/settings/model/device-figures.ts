import { useFocusEffect } from 'expo-router'
import { useCallback, useRef, useState } from 'react'
import { files } from '@/platform/files'

/** Bytes that the app's files take; null when they can't be counted. */
export function liveStorageBytes(): number | null {
  try {
    const sizes = [files.documentsDir, files.cacheDir].map(files.folderBytes)
    if (sizes.every(size => size === null)) return null
    return sizes.reduce<number>((sum, size) => sum + (size ?? 0), 0)
  } catch {
    return null
  }
}

/** Counted again when the user comes back, as something may have been deleted meanwhile. */
export function useStorageTotal(): number | null {
  const [bytes, setBytes] = useState(liveStorageBytes)
  const wasLeft = useRef(false)
  useFocusEffect(
    useCallback(() => {
      if (wasLeft.current) setBytes(liveStorageBytes())
      return () => {
        wasLeft.current = true
      }
    }, []),
  )
  return bytes
}
