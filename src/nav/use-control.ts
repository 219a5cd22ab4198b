import { useLiveWords } from '@/core/labels'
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
  const liveWords = useLiveWords()
  const overlay = useScreen(state => state.overlay)
  // Only a control that names its code asks what the page shows; the others are part of it.
  const page = useScreen(state => (props.code ? state.page : null))
  const resolved = resolveControl(props, { scope, page, overlay })
  return { ...resolved, label: resolved.label && liveWords(resolved.label) }
}
