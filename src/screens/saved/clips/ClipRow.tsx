import { memo, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ClipEntry } from '@/clips/clip-book'
import { asIs } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type TypoSpec, typo } from '@/design/text/typo'
import { Tap } from '@/nav/tap'
import { Shrink } from '@/ui/kit/shrink'

const META: TypoSpec = { family: 'cn', size: 12, weight: 400, color: 'text2' }

type Props = {
  clip: ClipEntry
  onOpen: (id: string) => void
  /** Receives the row's view, to which the menu is anchored. */
  onMenu: (row: View | null, clip: ClipEntry) => void
}

export const ClipRow = memo(function ClipRow({ clip, onOpen, onMenu }: Props) {
  const { id, text, source, date, folder } = clip
  const row = useRef<View>(null)
  return (
    <View ref={row}>
      <Tap
        labelOverride={asIs(text)}
        onPress={() => onOpen(id)}
        onLongPress={() => onMenu(row.current, clip)}
        style={styles.row}
      >
        <TaText
          raw
          wrap={{ clamp: 2 }}
          style={{ family: 'jp', size: 15, weight: 400, lineHeight: 1.55, color: 'text' }}
        >
          {text}
        </TaText>
        <View style={styles.meta}>
          <Shrink>
            <TaText raw={source.isAppText ? undefined : true} wrap="ellipsis" style={META}>
              {source.text}
            </TaText>
          </Shrink>
          {date !== '' && (
            <TaText wrap="nowrap" style={{ ...typo.num11, color: 'text2' }}>
              {date}
            </TaText>
          )}
          {folder && (
            <View style={styles.folder}>
              <Icon name="folder" size={12} color="text2" />
              <Shrink>
                <TaText raw wrap="ellipsis" style={META}>
                  {folder.name}
                </TaText>
              </Shrink>
            </View>
          )}
        </View>
      </Tap>
    </View>
  )
})

const styles = StyleSheet.create({
  row: { gap: 6, paddingVertical: 12, paddingHorizontal: 16 },
  meta: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  folder: { flexDirection: 'row', alignItems: 'center', flexShrink: 0, gap: 4, maxWidth: 112 },
})
