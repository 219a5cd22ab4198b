import { databases } from '@/platform/database'

/**
 * Tells that something was saved once the device has kept what is written by now. Where it can't,
 * the app says so instead.
 */
export async function onceKept(tell: () => void): Promise<void> {
  if (databases.isSaved()) return tell()
  let stopListening = () => {}
  const failure = new Promise<false>(resolve => {
    stopListening = databases.onSaveFailure(reason => reason && resolve(false))
  })
  const isKept = await Promise.race([databases.saved().then(() => true), failure])
  stopListening()
  if (isKept) tell()
}
