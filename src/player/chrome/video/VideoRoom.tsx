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
export function VideoRoom({ height, label, children }: Props) {
  const { color } = useTheme()
  const isDeck = useDeckSkin()
  const maxWidth = (height * 16) / 9
  return (
    <View style={[styles.room, isDeck && styles.deckRoom]}>
      <View
        {...useNamedGroup(label)}
        style={[
          styles.picture,
          { maxWidth },
          children !== undefined && {
            backgroundColor: color('media.ytBg'),
            borderRadius: isDeck ? 18 : 12,
          },
        ]}
      >
        {children}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  room: { alignItems: 'center', paddingTop: 4, paddingHorizontal: 16, paddingBottom: 6 },
  deckRoom: { paddingHorizontal: 12, paddingBottom: 10 },
  picture: { width: '100%', aspectRatio: 16 / 9, overflow: 'hidden' },
})
