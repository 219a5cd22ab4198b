import { liveNow } from '@/core/state/frozen'
import { engines } from '../start/engine-part'
import { soon, useRoutine } from '../use-routine'

/** Takes up the import that was interrupted when the app last ended. */
export const useResumeImport = () => useRoutine(resumeImporting)

const resumeImporting = (): (() => void) =>
  soon(() => {
    if (liveNow()) void engines.now()?.resumeImport()
  })
