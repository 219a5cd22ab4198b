import { readerSetting, saveReaderSetting } from '@/core/db/accessors/kv'
import type { Db } from '@/core/db/database'
import { pickSettings } from '@/core/settings/pick-settings'
import type { Settings } from '@/core/settings/settings'
import { splitSettings } from '@/core/settings/settings-file'

// The settings travel as two rows: those that all clients of the account know, and the app's own.

const PARTS = ['shared', 'mobile'] as const

/** The switch for lines of videos belongs to the account and not to the settings. */
function partOf(settings: Settings, part: (typeof PARTS)[number]): Partial<Settings> {
  const { syncYoutubeLines, ...rest } = splitSettings(settings)[part]
  return rest
}

/** Writes the rows that hold any of the changed settings. */
export function saveChangedSettings(
  db: Db,
  settings: Settings,
  patch: Partial<Settings>,
  now: number,
): void {
  for (const part of PARTS) {
    const row = partOf(settings, part)
    if (Object.keys(patch).some(key => key in row)) saveReaderSetting(db, part, row, now)
  }
}

/** Makes rows of what the device has. They give way to those of the account, if it has any. */
export function addMissingSettings(db: Db, settings: Settings): void {
  for (const part of PARTS)
    if (!readerSetting(db, part)) saveReaderSetting(db, part, partOf(settings, part), 0)
}

/** The settings that the rows hold. */
export function storedSettings(db: Db, settings: Settings): Partial<Settings> {
  const rows = PARTS.map(part => {
    const known = partOf(settings, part)
    const stored = pickSettings(readerSetting(db, part))
    return Object.fromEntries(Object.entries(stored).filter(([key]) => key in known))
  })
  return Object.assign({}, ...rows)
}
