import { useEffect } from 'react'
import { appRouter } from '@/nav/app-router'
import { home } from './home/load-home'
import { useStorage } from './start/storage'

/** Leads on from the bare address: new users to the welcome, all others to their tabs. */
export function IndexScreen(): null {
  useEffect(() => {
    const isNew = useStorage.getState().state === 'newUser' || home.now()?.needsWelcomeNow()
    appRouter.replace(isNew ? '/onboarding' : '/(tabs)/(today)/today')
  }, [])
  return null
}
