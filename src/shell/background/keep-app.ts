import { useCallback } from 'react'
import { fetchDictionaries } from '@/analysis/fetch-dictionaries'
import { useStudyLang } from '@/core/lang/current'
import { appWorker } from '@/platform/app-worker'
import { soon, useRoutine } from '../use-routine'

/** Gets what the app needs later, also without a network, while its first page is looked at. */
export function useKeepApp(): void {
  const lang = useStudyLang()
  useRoutine(
    useCallback(
      () =>
        soon(async () => {
          try {
            await fetchDictionaries(lang)
            await appWorker.keepApp()
          } catch (error) {
            console.warn('[Tavolin] 离线要用的文件没取全，下次启动再取：', error)
          }
        }),
      [lang],
    ),
  )
}
