import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { ModalWindow } from '@/ui/kit/overlays/modal-window'
import { SheetHeader } from '@/ui/kit/overlays/sheet-header'
import { usePageTop } from '@/ui/kit/short-window'

type Props = { title: string; onClose: () => void; children: ReactNode }

/** A small form in a sheet over the account page. The keyboard doesn't cover it. */
export function AccountSheet({ title, onClose, children }: Props) {
  return (
    <ModalWindow onClose={onClose}>
      <BottomSheet
        accessibilityLabel={title}
        scrimTap={{ chromeID: 'account.backdrop', chromeLabel: '收起', onPress: onClose }}
        topInset={usePageTop() + 8}
        below={16}
        header={
          <SheetHeader title={title} close={{ chromeID: 'account.close', onPress: onClose }} />
        }
      >
        <View style={styles.form}>{children}</View>
      </BottomSheet>
    </ModalWindow>
  )
}

const styles = StyleSheet.create({
  form: { gap: 16, marginTop: 8, marginHorizontal: 20 },
})
