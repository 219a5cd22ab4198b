import { useAccount } from '@/core/gate/account-state'
import { type GateRequest, useGate } from '@/core/gate/gate'

/**
 * What a control that needs an account does: without one it asks for the sign-in, after which it
 * goes on. Undefined where nothing is to be done but what the control does by itself.
 */
export function useGated() {
  const isSignedIn = useAccount(({ status }) => status === 'signedIn')
  return (request: GateRequest, resume?: () => void) =>
    isSignedIn ? resume : () => useGate.getState().show({ ...request, ...(resume && { resume }) })
}
