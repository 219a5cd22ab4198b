import { StyleSheet, View } from 'react-native'
import { useGate } from '@/core/gate/gate'
import { useScene } from '@/core/state/frozen'
import { OverlayPageCode } from '@/nav/page-code'
import { useScreen } from '@/nav/screen-store'
import { useQueueSheet } from '@/player/queue-sheet'
import { DownloadAsk } from './DownloadAsk'
import { GateCard } from './GateSheet'
import { NoticeToast } from './NoticeToast'
import { PlaylistPicker } from './PlaylistPicker'
import { PlayQueueSheet } from './PlayQueueSheet'
import { UnsavedNotice } from './start/UnsavedNotice'
import { TipBubble } from './TipBubble'
import { DOCK_MINI_BOTTOM, DOCK_MINI_H } from './tabs/DockBar'
import { UndrawnSheet } from './UndrawnSheet'

const ABOVE_DOCK = DOCK_MINI_BOTTOM + DOCK_MINI_H + 8

/** What any part of the app can have shown over the pages; each has a store that opens it. */
export function OverlayHost() {
  const isAsked = useGate(({ open }) => open)
  const isScene = useScene()
  return (
    <View style={styles.layer}>
      {isAsked ? <GateCard /> : <PageSheets />}
      <UnsavedNotice bottom={ABOVE_DOCK} />
      <NoticeToast bottom={isScene ? undefined : ABOVE_DOCK} />
      <UndrawnSheet />
      <TipBubble />
    </View>
  )
}

/** They belong to the page on show, and wait while the user is asked to sign in. */
function PageSheets() {
  const code = useScreen(({ page }) => page?.code)
  const queue = useQueueSheet()
  if (!code) return null
  return (
    <OverlayPageCode value={code}>
      {queue.open && <PlayQueueSheet onClose={() => queue.set(false)} />}
      <DownloadAsk />
      <PlaylistPicker />
    </OverlayPageCode>
  )
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
})
