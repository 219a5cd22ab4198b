import { sceneNow } from '@/core/state/frozen'
import { backBefore, toRoot } from '@/nav/navigate-ops'
import { finishWelcome, needsWelcomeNow } from './welcome-state'

/** Leaves the sign-in for where it began; a new user begins in the app. */
export function finishLogin(): void {
  if (!sceneNow() && needsWelcomeNow()) {
    finishWelcome()
    toRoot('H01')
  } else backBefore(['login', 'login-code'])
}
