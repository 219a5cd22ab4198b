import { databases } from '@/platform/database'

/**
 * Calls `tell` once everything written so far is saved to disk. If saving fails, the app shows that
 * instead.
 */
export async function whenSaved(tell: () => void): Promise<void> {
  if (databases.isSaved()) return tell()
  let stopListening = () => {}
  const failure = new Promise<false>(resolve => {
    stopListening = databases.onSaveFailure(reason => reason && resolve(false))
  })
  const isKept = await Promise.race([databases.saved().then(() => true), failure])
  stopListening()
  if (isKept) tell()
}
