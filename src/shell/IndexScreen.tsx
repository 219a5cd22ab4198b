import { useEffect, useState } from 'react'
import { sceneNow } from '@/core/state/frozen'
import { appRouter } from '@/nav/app-router'
import { OnboardingScreen } from '@/screens/onboarding/OnboardingScreen'
import { home } from './home/load-home'
import { useStorage, welcomeDrawn } from './start/storage'
import { soon } from './use-routine'

const isWelcomeDue = () =>
  useStorage.getState().state === 'newUser' || home.now()?.needsWelcomeNow() === true

/** Leads on from the bare address: new users to the welcome, all others to their tabs. */
export function IndexScreen(): null {
  useEffect(() => {
    appRouter.replace(isWelcomeDue() ? '/onboarding' : '/(tabs)/(today)/today')
  }, [])
  return null
}

/** Whoever has the welcome behind them is led on from its address as well. */
export function WelcomeScreen() {
  const [isDue] = useState(() => sceneNow() || isWelcomeDue())
  useEffect(() => soon(() => welcomeDrawn.bring(true)), [])
  return isDue ? <OnboardingScreen /> : <IndexScreen />
}
