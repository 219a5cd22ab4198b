import { useBackPress } from '../back-press'
import { ModalLayer } from './modal-layer'
import { SheetPage, type SheetPageProps } from './page-sheet'

/** A `PageSheet` that is part of its page: the app's own notices and sheets come up over it. */
export function PageLayer(props: SheetPageProps) {
  useBackPress(props.back?.onPress ?? props.onClose)
  return (
    <ModalLayer label={props.title}>
      <SheetPage {...props} testID="page.layer" />
    </ModalLayer>
  )
}
