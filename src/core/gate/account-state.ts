import { createStore } from '@/core/state/create-store'

/** What every screen knows about the account. */
export type AccountStatus = {
  status: 'neverSignedIn' | 'signedIn' | 'signedOut'
  email: string | null
  userId: string | null
  method: 'apple' | 'google' | 'azure' | 'password' | 'code' | null
  /**
   * Why a session no longer counts: it ended, or the account service has not confirmed it for
   * 7 days.
   */
  problem: 'expired' | 'unverified' | null
}

export type AccountState = AccountStatus & {
  setStatus(status: AccountStatus['status']): void
}

/** Signed in until live mode restores the session, as the designed screens show it. */
export const useAccount = createStore<AccountState>('account', set => ({
  status: 'signedIn',
  email: null,
  userId: null,
  method: null,
  problem: null,
  setStatus: status => set(status === 'signedIn' ? { status, problem: null } : { status }),
}))

export const signedInNow = () => useAccount.getState().status === 'signedIn'

/** No build lets a developer past the sign-in. */
export const skipLogin = () => false
