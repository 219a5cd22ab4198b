import { useScene } from '@/core/state/frozen'
import { go } from '@/nav/navigate-ops'
import { usePageCode } from '@/nav/page-code'
import type { ControlTapProps } from '@/nav/tap'
import { type ControlName, controlOf } from '@/registry'
import type { NavTarget } from './model/line-view'

/**
 * The taps of the book on show. Only the first rows are controls of the designed screen; the
 * others act by themselves, as all do on the user's own data.
 */
export function useBookTaps() {
  const { code } = usePageCode()
  const isScene = useScene()

  function tap(k: ControlName, act: () => void): ControlTapProps {
    return isScene && controlOf(code, k) ? { k } : { k, onPress: act }
  }
  function leadTo(k: ControlName, target: NavTarget | null): ControlTapProps {
    const address = tap(k, () => target && go(target.code, target.params))
    return target ? { ...address, params: target.params } : address
  }
  return { tap, leadTo }
}
