import { backPast } from '@/nav/navigate-ops'
import { finishWelcome, needsWelcomeNow } from '../onboarding/welcome-state'

/** Returns to the page where the sign-in began. Also completes the welcome, if it was due. */
export function leaveLoginPages(): void {
  if (needsWelcomeNow()) finishWelcome()
  backPast(['login', 'login-code'])
}
