import { liveNow } from '@/core/state/frozen'
import { network } from '@/platform/network'
import { engines } from '../start/engine-part'
import { soon, useRoutine } from '../use-routine'

/** Takes up the import that was interrupted when the app last ended, or the network went. */
export const useResumeImport = () => useRoutine(resumeImporting)

function resumeImporting(): () => void {
  const stops = [soon(resume), network.onReturn(resume)]
  return () => {
    for (const stop of stops) stop()
  }
}

function resume(): void {
  if (liveNow()) void engines.now()?.resumeImport()
}
