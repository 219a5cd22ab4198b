import { StyleSheet, View } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'

type Props = {
  title: string
  url?: string
  /** The text has no web page. */
  noBrowser: boolean
  savedCount: number
  onAppearance: () => void
  /** Missing on designed pages, where the registry provides the action. */
  onSaved?: () => void
  onPlaylist?: () => void
  onClose: () => void
}

/** Menu for the whole article. */
export function MoreSheet(props: Props) {
  const { title, url, noBrowser, savedCount, onAppearance, onSaved, onPlaylist, onClose } = props
  return (
    <BottomSheet
      variant="menu"
      accessibilityLabel="这篇的更多操作"
      scrimTap={{ ot: 0, onPress: onClose }}
    >
      <View style={styles.title}>
        <TaText raw wrap="ellipsis" style={{ family: 'jp', size: 13, weight: 400, color: 'text3' }}>
          {title}
        </TaText>
      </View>
      <MoreRow
        icon="textSize"
        label="外观…"
        chevron
        tap={{ k: 'more.appearance', onPress: onAppearance }}
      />
      {!noBrowser && (
        <MoreRow
          icon="openLink"
          label="在浏览器里打开"
          tap={{ k: 'more.browser', payload: url ? { url } : undefined }}
        />
      )}
      <MoreRow
        icon="saved"
        label="这篇收的句子"
        count={savedCount}
        chevron
        tap={{ k: 'more.saved', onPress: onSaved }}
      />
      {onPlaylist && <MoreRow icon="heart" label="收藏到列表" tap={{ onPress: onPlaylist }} />}
    </BottomSheet>
  )
}

type RowProps = {
  icon: IconName
  label: string
  count?: number
  /** Whether the row opens another page or sheet. */
  chevron?: boolean
  tap: ControlTapProps
}

function MoreRow({ icon, label, count = 0, chevron, tap }: RowProps) {
  return (
    <Tap {...tap} label={label} style={[styles.row, { borderTopColor: useTheme().c.line }]}>
      <Icon name={icon} size={20} />
      <View style={styles.label}>
        <TaText wrap="ellipsis" style={{ family: 'cn', size: 16, weight: 400, color: 'text' }}>
          {label}
        </TaText>
      </View>
      {count > 0 && (
        <TaText wrap="nowrap" style={{ family: 'mono', size: 14, weight: 400, color: 'text2' }}>
          {String(count)}
        </TaText>
      )}
      {chevron && <Icon name="chev" size={13} color="text3" />}
    </Tap>
  )
}

const styles = StyleSheet.create({
  title: { paddingHorizontal: 20, paddingBottom: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 20,
    borderTopWidth: 1,
  },
  label: { flex: 1, minWidth: 0 },
})
