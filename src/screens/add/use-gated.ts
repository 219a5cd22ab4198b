import { useAccount } from '@/core/gate/account-state'
import { type GateRequest, useGate } from '@/core/gate/gate'

/**
 * Returns what a control that needs an account does when tapped. Without an account it asks the
 * user to sign in, then runs `resume`. Undefined if the control needs nothing beyond its own
 * action.
 */
export function useGated() {
  const isSignedIn = useAccount(({ status }) => status === 'signedIn')
  return (request: GateRequest, resume?: () => void) =>
    isSignedIn ? resume : () => useGate.getState().show({ ...request, ...(resume && { resume }) })
}
