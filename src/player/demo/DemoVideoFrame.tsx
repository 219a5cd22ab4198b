import { type DimensionValue, StyleSheet, View } from 'react-native'
import { Art, type ArtName } from '@/design/art/Art'
import { gradient } from '@/design/gradient'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { mediaPalette } from '@/design/tokens'
import { useNamedGroup } from '@/ui/kit/named-group'
import { FrameMessage } from '../chrome/video/FrameMessage'

const WIDTH = 358
const HEIGHT = 201

const SHADE = gradient(
  `linear-gradient(180deg, ${mediaPalette.shadeTop} 0%, ${mediaPalette.shadeMid} 32%, ${mediaPalette.shadeMid} 66%, ${mediaPalette.shadeBottom} 100%)`,
)

type Props = {
  accessibilityLabel: string
  poster?: ArtName
  state: 'playing' | 'paused' | 'error'
  /** From 0 to 1. */
  progress?: number
  /** Position and length, such as "4:12 / 12:48". */
  time?: string
  title?: string
  error?: { title: string; body: string; link?: string }
}

/** The placeholder for a demo video in YouTube's player. */
export function DemoVideoFrame({ accessibilityLabel, poster, ...props }: Props) {
  const { state, progress = 0, error } = props
  return (
    <View testID="video.frame" {...useNamedGroup(accessibilityLabel)} style={styles.frame}>
      {poster && <Art name={poster} w={WIDTH} h={HEIGHT} radius={0} ring />}
      {state === 'error' && error ? (
        <FrameMessage {...error} />
      ) : state === 'playing' ? (
        <Track testID="video.track" value={progress} style={styles.bottomTrack} />
      ) : (
        <Paused {...props} progress={progress} />
      )}
    </View>
  )
}

type PausedProps = Pick<Props, 'state' | 'time' | 'title'> & { progress: number }

const Paused = ({ state, time, title, progress }: PausedProps) => (
  <View style={[styles.cover, SHADE]}>
    {title && (
      <View style={styles.title}>
        <TaText
          wrap="ellipsis"
          style={{ family: 'jp', size: 13, weight: 600, color: 'media.text' }}
        >
          {title}
        </TaText>
      </View>
    )}
    {state === 'paused' && (
      <View style={styles.button}>
        <Icon name="play" size={28} color="fixed.white" />
      </View>
    )}
    {time && (
      <View style={styles.times}>
        <TaText
          raw
          wrap="nowrap"
          style={{ family: 'mono', size: 11, weight: 400, color: 'media.text' }}
        >
          {time}
        </TaText>
        <Track value={progress} style={styles.scrub} />
        <Icon name="fullscreen" size={15} color="media.text" />
      </View>
    )}
  </View>
)

type TrackProps = {
  value: number
  style: { height: number; borderRadius?: number; backgroundColor: string }
  testID?: string
}

function Track({ value, style, testID }: TrackProps) {
  const { color } = useTheme()
  const width: DimensionValue = `${100 * value}%`
  return (
    <View testID={testID} style={style}>
      <View
        style={{
          width,
          height: style.height,
          borderRadius: style.borderRadius && 4,
          backgroundColor: color('fixed.white'),
        }}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  frame: {
    alignSelf: 'center',
    width: WIDTH,
    height: HEIGHT,
    marginTop: 4,
    marginHorizontal: 16,
    borderRadius: 12,
    backgroundColor: mediaPalette.ytBg,
    overflow: 'hidden',
  },
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  bottomTrack: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 3,
    backgroundColor: mediaPalette.track,
  },
  title: { position: 'absolute', top: 11, left: 14, right: 14 },
  button: {
    position: 'absolute',
    top: (HEIGHT - 60) / 2,
    left: (WIDTH - 60) / 2,
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    // A play triangle looks centred when it is a little to the right.
    paddingLeft: 6,
    borderRadius: 30,
    backgroundColor: mediaPalette.button,
  },
  times: {
    position: 'absolute',
    left: 14,
    right: 14,
    bottom: 12,
    height: 15,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  scrub: { flex: 1, height: 3, borderRadius: 2, backgroundColor: mediaPalette.scrub },
})
