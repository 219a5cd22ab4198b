import { useAccount } from '@/core/gate/account-state'
import { useUndrawn } from '@/core/state/notice'
import type { ControlTapProps } from '@/nav/tap'
import { OTHER } from '@/registry'

/** What a row does that only the page of a signed-in user has among its controls. */
export function useExtraTap(n: number, onPress?: () => void): ControlTapProps {
  const isSignedIn = useAccount(({ status }) => status === 'signedIn')
  if (isSignedIn) return { code: 'H11', ot: n, ...(onPress && { onPress }) }
  const note = OTHER.H11.find(row => row.n === n)?.action ?? ''
  return { onPress: onPress ?? (() => useUndrawn.getState().open(note)) }
}
