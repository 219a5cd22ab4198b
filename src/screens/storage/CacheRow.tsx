import { useState } from 'react'
import type { FolderUsage } from '@/core/files/bounded-folder'
import { logReason } from '@/core/net/net-error'
import type { IconName } from '@/design/icons/Icon'
import { Button } from '@/ui/kit/buttons'
import { SettingRow } from '@/ui/kit/settings-rows'
import { smallSizeText } from './storage-parts'

type Cache = { usage: () => FolderUsage; clear: () => Promise<void> }

/** Returns the size of a cache, or null if it can't be read, and a function that clears it. */
export function useCache(cache: Cache): { usage: FolderUsage | null; clear: () => Promise<void> } {
  const [usage, setUsage] = useState(() => readUsage(cache))
  async function clear(): Promise<void> {
    try {
      await cache.clear()
    } catch (error) {
      console.warn('[Tavolin] 缓存没清掉：', logReason(error))
    }
    setUsage(readUsage(cache))
  }
  return { usage, clear }
}

function readUsage({ usage }: Cache): FolderUsage | null {
  try {
    return usage()
  } catch (error) {
    console.warn('[Tavolin] 缓存的大小没读出来：', logReason(error))
    return null
  }
}

type Props = {
  icon: IconName
  label: string
  usage: FolderUsage
  divider?: boolean
  /** Called when the user wants to clear the cache. */
  onClear: () => void
}

export const CacheRow = ({ icon, label, usage: { count, bytes }, divider, onClear }: Props) => (
  <SettingRow
    mono
    divider={divider}
    icon={icon}
    label={label}
    value={smallSizeText(bytes)}
    trailing={
      <Button
        variant="outline"
        height={32}
        label="清除"
        disabled={count === 0}
        tap={{ labelOverride: `清除${label}`, onPress: onClear }}
      />
    }
  />
)
