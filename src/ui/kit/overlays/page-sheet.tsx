import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { IconButton, TopBar } from '../top-bar'
import { ModalWindow } from './modal-window'
import { useSlideOut } from './slide-out'

type Props = {
  title: string
  onClose: () => void
  left?: ReactNode
  /** Stand before the close button. */
  actions?: ReactNode
  /** Drawn over the whole page. */
  overlay?: ReactNode
  children: ReactNode
}

/** Where the content of a sheet over the whole screen begins. */
export const usePageSheetTop = (): number => useSafeAreaInsets().top

/** A page over the current screen, open as long as it is there. */
export function PageSheet({ title, onClose, left, actions, overlay, children }: Props) {
  const { c } = useTheme()
  const { bottom } = useSafeAreaInsets()
  const page = { backgroundColor: c.bg, paddingTop: usePageSheetTop() }
  return (
    <ModalWindow slides label={title} onClose={onClose}>
      <View ref={useSlideOut()} style={[styles.page, page]}>
        <TopBar
          divider
          left={left ?? <View style={styles.blank} />}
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
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ paddingTop: 16, paddingBottom: bottom + 24 }}
        >
          {children}
        </ScrollView>
        {overlay}
      </View>
    </ModalWindow>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  blank: { width: layout.hit, height: layout.hit },
})
