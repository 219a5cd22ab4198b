import { useEffect } from 'react'
import { appRouter } from '@/nav/app-router'
import { needsWelcomeNow } from '@/screens/onboarding/welcome-state'

/** Leads on from the bare address: new users to the welcome, all others to their tabs. */
export function IndexScreen(): null {
  useEffect(() => {
    appRouter.replace(needsWelcomeNow() ? '/onboarding' : '/(tabs)/(today)/today')
  }, [])
  return null
}
