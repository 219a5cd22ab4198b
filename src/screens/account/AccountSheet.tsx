import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { layout } from '@/design/tokens'
import { Tap } from '@/nav/tap'
import { useKeyboardHeight } from '@/ui/kit/keyboard-height'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { ModalWindow } from '@/ui/kit/overlays/modal-window'

type Props = { title: string; onClose: () => void; children: ReactNode }

/** A small form over the account page, which stays above the keyboard. */
export function AccountSheet({ title, onClose, children }: Props) {
  const insets = useSafeAreaInsets()
  const below = Math.max(insets.bottom, useKeyboardHeight()) + 16
  return (
    <ModalWindow onClose={onClose}>
      <BottomSheet
        accessibilityLabel={title}
        scrimTap={{ chromeID: 'account.backdrop', chromeLabel: '收起', onPress: onClose }}
        topInset={Math.max(layout.statusTop, insets.top) + 8}
        contentStyle={{ paddingBottom: below }}
      >
        <View style={styles.header}>
          <TaText
            style={{ family: 'cn', size: 18, weight: 700, lineHeight: 'normal', color: 'text' }}
          >
            {title}
          </TaText>
          <Tap
            chromeID="account.close"
            chromeLabel="关闭"
            onPress={onClose}
            box={{ w: layout.hit, h: layout.hit }}
            style={styles.close}
          >
            <Icon name="close" size={18} color="text2" />
          </Tap>
        </View>
        <View style={styles.form}>{children}</View>
      </BottomSheet>
    </ModalWindow>
  )
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginLeft: 20,
    marginRight: 8,
    marginBottom: 8,
  },
  close: { alignItems: 'center', justifyContent: 'center' },
  form: { gap: 16, marginHorizontal: 20 },
})
