import { useIsFocused, useSegments } from 'expo-router'
import { useAccessGate } from '@/core/gate/gate'
import { Welcome } from '@/screens/onboarding/Welcome'
import { ModalLayer } from '@/ui/kit/overlays/modal-layer'

const SIGN_IN_PAGES = new Set(['login', 'login-code'])

/** Covers all that the tabs show until the user has signed in. */
export function LoginWall() {
  const isAsked = useAccessGate() !== null
  const isSigningIn = SIGN_IN_PAGES.has(useSegments().at(-1) ?? '')
  const isFocused = useIsFocused()
  if (!isAsked || isSigningIn || !isFocused) return null
  return (
    <ModalLayer>
      <Welcome ask={false} />
    </ModalLayer>
  )
}
