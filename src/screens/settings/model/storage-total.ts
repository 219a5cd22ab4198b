import { useFocusEffect } from 'expo-router'
import { useCallback, useRef, useState } from 'react'
import { files } from '@/platform/files'

/** Returns the size of the app's files in bytes, or null if it is unavailable. */
export function liveStorageBytes(): number | null {
  try {
    const sizes = [files.documentsDir, files.cacheDir].map(files.folderBytes)
    if (sizes.every(size => size === null)) return null
    return sizes.reduce<number>((sum, size) => sum + (size ?? 0), 0)
  } catch {
    return null
  }
}

/**
 * Returns the size of the app's files. Updates when the user returns to the page, because files may
 * have been deleted.
 */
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
