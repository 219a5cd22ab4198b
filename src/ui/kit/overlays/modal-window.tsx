import { type ReactNode, useState } from 'react'
import { Modal, StyleSheet, View } from 'react-native'
import { useSpoken } from '@/core/ui-lang/ui-lang'
import { AuditScope, useAuditOn } from '@/design/audit/measure'
import { usePageCodeOptional } from '@/nav/page-code'
import { backPress } from '@/platform/back-press'
import { GestureRoot } from '@/platform/gesture-root'
import { useBackPressOnTop } from '../back-press'
import { SideAround } from '../column'
import { useHeldFocus } from './held-focus'
import { NameWindow } from './modal-layer'
import { SpokenLayer } from './spoken-layers'

type Props = {
  hidden?: boolean
  /** Comes in from below instead of being there at once. */
  slides?: boolean
  /** What it is read out as. Without it, the layer in it gives its own. */
  label?: string
  /** The user went back. */
  onClose: () => void
  children: ReactNode
}

const OVERLAY = { layer: 'overlay' } as const

/** A see-through window over the whole app, for as long as its page is on show. */
export function ModalWindow({ hidden = false, slides, label, onClose, children }: Props) {
  const isAudited = useAuditOn()
  const [ownName, setOwnName] = useState<string>()
  const spoken = useSpoken(label) ?? ownName
  const isOnShow = usePageCodeOptional()?.focused ?? true
  return (
    <Modal
      transparent
      visible={!hidden && isOnShow}
      animationType={slides ? 'slide' : 'none'}
      presentationStyle="overFullScreen"
      statusBarTranslucent
      onRequestClose={backPress.pressedInModal}
      // Browsers name the window itself, phones what it holds.
      aria-label={spoken}
    >
      <GestureRoot style={styles.filling} aria-label={spoken}>
        <AuditScope on={isAudited} value={OVERLAY}>
          <NameWindow value={label === undefined ? setOwnName : null}>
            <Content onClose={onClose}>{children}</Content>
          </NameWindow>
        </AuditScope>
      </GestureRoot>
    </Modal>
  )
}

/** Is there only while the window is. */
function Content({ onClose, children }: Pick<Props, 'onClose' | 'children'>) {
  useBackPressOnTop(onClose)
  return (
    <View ref={useHeldFocus(true)} style={styles.filling}>
      <SpokenLayer isShown>
        <SideAround value={0}>{children}</SideAround>
      </SpokenLayer>
    </View>
  )
}

const styles = StyleSheet.create({ filling: { flex: 1 } })
