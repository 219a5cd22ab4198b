import { useFocusEffect } from 'expo-router'
import { useCallback, useRef, useState } from 'react'
import { UNKNOWN } from '@/core/labels'
import { useFrozen, useScene } from '@/core/state/frozen'
import { appVersion } from '@/platform/app-version'
import { files } from '@/platform/files'
import { useDemo } from '@/scenes/demo'

/**
 * What a screen shows of the app and its device. Figures of the demo world stand in only where the
 * demo world is shown: anyone else would take them for their own. Null when nobody knows.
 */
export function shownFigure<Figure>(
  own: Figure | null,
  designed: Figure,
  { isFrozen, isScene }: { isFrozen: boolean; isScene: boolean },
): Figure | null {
  if (isFrozen) return designed
  return own ?? (isScene ? designed : null)
}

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

const useMode = () => ({ isFrozen: useFrozen(), isScene: useScene() })

/** Counted again when the user comes back, as something may have been deleted meanwhile. */
export function useStorageTotal(): number | null {
  const [own, setOwn] = useState(liveStorageBytes)
  const wasLeft = useRef(false)
  useFocusEffect(
    useCallback(() => {
      if (wasLeft.current) setOwn(liveStorageBytes())
      return () => {
        wasLeft.current = true
      }
    }, []),
  )
  const parts = useDemo(({ storage }) => storage.parts)
  const designed = parts.reduce((sum, { bytes }) => sum + bytes, 0)
  return shownFigure(own, designed, useMode())
}

export function useVersionText(): string {
  const designed = useDemo(({ about }) => about.version)
  return shownFigure(appVersion, designed, useMode()) ?? UNKNOWN
}
