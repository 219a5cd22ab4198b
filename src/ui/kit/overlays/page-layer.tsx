import { useBackPress } from '../back-press'
import { ModalLayer } from './modal-layer'
import { SheetPage, type SheetPageProps } from './page-sheet'

/** Like `PageSheet`, but inside its page, so that the app's notices and sheets appear above it. */
export function PageLayer(props: SheetPageProps) {
  useBackPress(props.back?.onPress ?? props.onClose)
  return (
    <ModalLayer label={props.title}>
      <SheetPage {...props} testID="page.layer" />
    </ModalLayer>
  )
}
