import { useBackPress } from '@/ui/kit/back-press'
import { ModalLayer } from '@/ui/kit/overlays/modal-layer'
import { SheetPage, type SheetPageProps } from '@/ui/kit/overlays/page-sheet'

/** A `PageSheet` that is part of its page: the app's own notices and sheets come up over it. */
export function PageLayer(props: SheetPageProps) {
  useBackPress(props.onClose)
  return (
    <ModalLayer label={props.title}>
      <SheetPage {...props} testID="page.layer" />
    </ModalLayer>
  )
}
