import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useTheme } from '@/design/theme'
import { useDeckSkin } from '@/ui/kit/deck-look'
import { useNamedGroup } from '@/ui/kit/named-group'

type Props = {
  /** The most that the picture may have. */
  height: number
  label?: string
  children?: ReactNode
}

/** Where a video is seen. Without one it keeps the same room free. */
export function VideoSlot({ height, label, children }: Props) {
  const { color } = useTheme()
  const isDeck = useDeckSkin()
  const maxWidth = (height * 16) / 9
  return (
    <View style={[styles.room, isDeck && styles.deckRoom]}>
      <View style={[styles.width, { maxWidth }]}>
        <View
          {...useNamedGroup(label)}
          style={[
            styles.picture,
            children !== undefined && {
              backgroundColor: color('media.ytBg'),
              borderRadius: isDeck ? 18 : 12,
            },
          ]}
        >
          {children}
        </View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  room: { alignItems: 'center', paddingTop: 4, paddingHorizontal: 16, paddingBottom: 6 },
  deckRoom: { paddingHorizontal: 12, paddingBottom: 10 },
  // Apart from the picture: phones would take its height from the width before it is cut.
  width: { width: '100%' },
  picture: { aspectRatio: 16 / 9, overflow: 'hidden' },
})
