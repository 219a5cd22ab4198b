import { useScene } from '@/core/state/frozen'
import { usePageCodeOptional } from './page-code'
import {
  type ControlActions,
  type ControlAddress,
  type ResolvedControl,
  resolveControl,
} from './resolve-control'
import { useScreen } from './screen-store'

/** What a designed control does on the page around it, and how it is found and read out. */
export function useControl(props: ControlAddress & ControlActions): ResolvedControl {
  const scope = usePageCodeOptional()
  const isScene = useScene()
  const overlay = useScreen(state => state.overlay)
  // Only a control that names its code asks what the page shows; the others are part of it.
  const page = useScreen(state => (props.code ? state.page : null))
  return resolveControl(props, { scope, page, overlay, isScene })
}
