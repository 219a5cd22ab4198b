import { useCallback } from 'react'
import { fetchDictionaries } from '@/analysis/fetch-dictionaries'
import { useAccount } from '@/core/gate/account-state'
import { useStudyLang } from '@/core/lang/current'
import { appWorker } from '@/platform/app-worker'
import { runSoon, useRoutine } from '../use-routine'

/**
 * Downloads what the app needs later or offline, while the user looks at the first page. Before the
 * first sign-in, most of it is left out: the user is still choosing a language to study.
 */
export function useOfflineFiles(): void {
  const lang = useStudyLang()
  const hasSignedIn = useAccount(({ status }) => status !== 'neverSignedIn')
  useRoutine(
    useCallback(
      () =>
        runSoon(async () => {
          try {
            if (hasSignedIn) await fetchDictionaries(lang)
            await appWorker.cacheApp(hasSignedIn)
          } catch (error) {
            console.warn('[Tavolin] 离线要用的文件没取全，下次启动再取：', error)
          }
        }),
      [lang, hasSignedIn],
    ),
  )
}
