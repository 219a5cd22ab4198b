import type { ItemKey } from '@/core/db/keys'
import { uniqueName } from '@/core/files/study-cache'
import { files } from '@/platform/files'

// An item's own transcript, made by recognition or shared by others, and what is known about the
// audio that it belongs to.

const pathOf = (itemKey: ItemKey, ending: string) =>
  `${files.documentsDir}/transcripts/${uniqueName(itemKey)}${ending}`

export const dropLocalTranscript = (itemKey: ItemKey): Promise<void> =>
  files.remove(pathOf(itemKey, '.srt'))

export type AlignFiles = {
  /** The signature of the audio that the transcript is timed against. */
  standard: string
  /** How the audio on this device relates to it. */
  state: string
  /** Is there when the transcript came from others. */
  shared: string
  /** Is there when such a transcript turned out to belong to another recording. */
  rejected: string
}

export const localAlignFilesOf = (itemKey: ItemKey): AlignFiles => ({
  standard: pathOf(itemKey, '.tasg'),
  state: pathOf(itemKey, '.align.json'),
  shared: pathOf(itemKey, '.shared'),
  rejected: pathOf(itemKey, '.rejected'),
})
