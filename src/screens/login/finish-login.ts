import { sceneNow } from '@/core/state/frozen'
import { backBefore, toRoot } from '@/nav/navigate-ops'
import { finishWelcome, needsWelcomeNow } from '../onboarding/welcome-state'

/** Leaves the sign-in for where it began; a new user begins in the app. */
export function finishLogin(): void {
  const isNew = !sceneNow() && needsWelcomeNow()
  if (isNew) finishWelcome()
  backBefore(['login', 'login-code'])
  if (isNew) toRoot('H01')
}
