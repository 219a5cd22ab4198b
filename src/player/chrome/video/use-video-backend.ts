import { useEffect } from 'react'
import type { ItemKey } from '@/core/db/keys'
import { externalBackend, type VideoDriver } from '@/playback/core/external-backend'
import { heldKey, stopPlayback } from '@/playback/core/playback'
import { usePlayback } from '@/playback/core/playback-store'

/** Lets the app play an item in the view that shows it. Without the view it doesn't go on. */
export function useVideoBackend(itemKey: ItemKey, driver: VideoDriver | null): void {
  useEffect(() => (driver ? externalBackend.attach(itemKey, driver) : undefined), [itemKey, driver])
  useEffect(
    () => () => {
      // What the user has gone on to may be on its way already.
      if ((heldKey() ?? usePlayback.getState().itemKey) === itemKey) void stopPlayback()
    },
    [itemKey],
  )
}
