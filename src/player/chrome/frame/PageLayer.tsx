import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { useBackPress } from '@/ui/kit/back-press'
import { ModalLayer } from '@/ui/kit/overlays/modal-layer'
import { IconButton, TopBar } from '@/ui/kit/top-bar'

type Props = {
  title: string
  onClose: () => void
  /** The left end of the bar. */
  left?: ReactNode
  /** Stand before the close button. */
  actions?: ReactNode
  /** Lies over the layer. */
  overlay?: ReactNode
  children: ReactNode
}

/** A page over the page. */
export function PageLayer({ title, onClose, left, actions, overlay, children }: Props) {
  const { c } = useTheme()
  const insets = useSafeAreaInsets()
  const top = Math.max(layout.statusTop, insets.top)
  useBackPress(onClose)
  return (
    <ModalLayer label={title}>
      <View testID="page.layer" style={[styles.page, { paddingTop: top, backgroundColor: c.bg }]}>
        <TopBar
          divider
          left={left ?? <View style={styles.empty} />}
          title={{ text: title, variant: 'compact' }}
          right={
            <>
              {actions}
              <IconButton
                icon="close"
                size={18}
                color="text2"
                tap={{ onPress: onClose, labelOverride: '关闭' }}
              />
            </>
          }
        />
        <ScrollView
          style={styles.scroller}
          contentContainerStyle={{ paddingTop: 16, paddingBottom: insets.bottom + 24 }}
          keyboardShouldPersistTaps="handled"
        >
          {children}
        </ScrollView>
        {overlay}
      </View>
    </ModalLayer>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  scroller: { flex: 1 },
  empty: { width: layout.hit, height: layout.hit },
})
