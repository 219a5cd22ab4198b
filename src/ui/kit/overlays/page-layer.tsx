import { useBackPress } from '../back-press'
import { ModalLayer } from './modal-layer'
import { PageSheetContent, type PageSheetProps } from './page-sheet'

/** Like `PageSheet`, but inside its page, so that the app's notices and sheets appear above it. */
export function PageLayer(props: PageSheetProps) {
  useBackPress(props.back?.onPress ?? props.onClose)
  return (
    <ModalLayer label={props.title}>
      <PageSheetContent {...props} testID="page.layer" />
    </ModalLayer>
  )
}
