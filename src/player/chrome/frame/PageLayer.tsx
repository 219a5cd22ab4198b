import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { layout } from '@/design/tokens'
import { useBackPress } from '@/ui/kit/back-press'
import { ModalLayer } from '@/ui/kit/overlays/modal-layer'
import { SheetPage, type SheetPageProps } from '@/ui/kit/overlays/page-sheet'

/** A `PageSheet` that is part of its page: the app's own notices and sheets come up over it. */
export function PageLayer(props: SheetPageProps) {
  const top = Math.max(layout.statusTop, useSafeAreaInsets().top)
  useBackPress(props.onClose)
  return (
    <ModalLayer label={props.title}>
      <SheetPage {...props} testID="page.layer" top={top} />
    </ModalLayer>
  )
}
