import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { useTheme } from '@/design/theme'
import { mediaPalette } from '@/design/tokens'
import { Tap, type TapProps } from '@/nav/tap'
import { useNamedGroup } from '@/ui/kit/named-group'

type Tone = keyof typeof mediaPalette
type Block = [x: number, y: number, w: number, h: number, tone: Tone, top?: number, bottom?: number]

/** A still picture of two people at a table by a window. */
const STILL: readonly Block[] = [
  [26, 24, 120, 92, 'lv1', 4, 4],
  [36, 34, 46, 72, 'lv2'],
  [90, 34, 46, 72, 'lv3'],
  [0, 150, 390, 69, 'lv4'],
  [200, 58, 52, 52, 'lv5', 26, 26],
  [184, 112, 84, 110, 'lv6', 40, 0],
  [292, 72, 44, 44, 'lv7', 22, 22],
  [278, 118, 72, 104, 'lv8', 34, 0],
]

type Props = { accessibilityLabel?: string; landscapeTap: TapProps }

/** The picture of the demo's local video. */
export function DemoLocalVideoFrame({ accessibilityLabel, landscapeTap }: Props) {
  const { c } = useTheme()
  return (
    <View testID="video.local" style={styles.frame}>
      <View {...useNamedGroup(accessibilityLabel)} style={styles.still}>
        {STILL.map(([left, top, width, height, tone, above = 0, below = 0]) => (
          <View
            key={tone}
            style={{
              position: 'absolute',
              left,
              top,
              width,
              height,
              backgroundColor: mediaPalette[tone],
              borderTopLeftRadius: above,
              borderTopRightRadius: above,
              borderBottomLeftRadius: below,
              borderBottomRightRadius: below,
            }}
          />
        ))}
      </View>
      <View style={styles.corner}>
        <Tap {...landscapeTap} box={{ w: 44, h: 44 }} style={styles.centred}>
          <View style={[styles.chip, styles.centred, { backgroundColor: c.videoChip }]}>
            <Icon name="fullscreen" size={18} />
          </View>
        </Tap>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  frame: { alignSelf: 'center', width: 390, height: 219, marginTop: 4 },
  still: { width: 390, height: 219, backgroundColor: mediaPalette.lv0, overflow: 'hidden' },
  corner: { position: 'absolute', right: 4, bottom: 2 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  chip: { width: 32, height: 32, borderRadius: 8 },
})
