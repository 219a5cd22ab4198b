import { databases } from '@/platform/database'

/**
 * Calls `onSaved` once everything written so far is saved to disk. If saving fails, the app shows
 * that instead.
 */
export async function whenSaved(onSaved: () => void): Promise<void> {
  if (databases.isSaved()) return onSaved()
  let stopListening = () => {}
  const failure = new Promise<false>(resolve => {
    stopListening = databases.onSaveFailure(reason => reason && resolve(false))
  })
  const isSaved = await Promise.race([databases.saved().then(() => true), failure])
  stopListening()
  if (isSaved) onSaved()
}
