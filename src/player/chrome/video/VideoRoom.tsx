import type { ReactNode } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { useTheme } from '@/design/theme'
import { useDeckSkin } from '@/ui/kit/deck-look'
import { useNamedGroup } from '@/ui/kit/named-group'

/** Of the window's height; the lines need the rest. */
const MOST_HEIGHT = 0.45

type Props = { label?: string; children?: ReactNode }

/** Where a video is seen. Without one it keeps the same room free. */
export function VideoRoom({ label, children }: Props) {
  const { height } = useWindowDimensions()
  const { color } = useTheme()
  const isDeck = useDeckSkin()
  const maxWidth = (MOST_HEIGHT * height * 16) / 9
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
