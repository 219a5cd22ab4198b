import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { SheetHeader } from '@/ui/kit/overlays/sheet-header'
import { usePageTop } from '@/ui/kit/short-window'

type Props = {
  /** Start of the ids of the sheet's own controls. */
  id: string
  title: string
  help?: string
  onClose: () => void
  children: ReactNode
}

/** A sheet with several settings, each in a `SheetRow`. */
export const SettingsSheet = ({ id, title, help, onClose, children }: Props) => (
  <BottomSheet
    accessibilityLabel={title}
    scrimTap={{ chromeID: `${id}.backdrop`, chromeLabel: '收起', onPress: onClose }}
    topInset={usePageTop() + 8}
    below={16}
    header={
      <SheetHeader
        title={title}
        help={help}
        close={{ chromeID: `${id}.close`, onPress: onClose }}
      />
    }
  >
    <View style={styles.body}>{children}</View>
  </BottomSheet>
)

const styles = StyleSheet.create({ body: { gap: 8, paddingHorizontal: 20 } })
