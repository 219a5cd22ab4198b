import { Image } from 'expo-image'
import { StyleSheet, View } from 'react-native'
import { http } from '@/platform/http'
import { Icon, type IconName } from '../icons/Icon'
import { TaText } from '../text/TaText'
import { useTheme } from '../theme'
import { Art } from './Art'
import { artRadius } from './art-size'
import { type ArtSpec, type Letter, secureUri } from './art-spec'
import { useFailure } from './use-failure'

/** The picture of a source or an item, or a fallback for a missing one. */
export function SourceArt(spec: ArtSpec) {
  const { size } = spec
  switch (spec.kind) {
    case 'cover':
    case 'thumb': {
      const { art, h = size, fallback } = spec
      const radius = spec.radius ?? artRadius(size, h)
      if (typeof art === 'string') return <Art name={art} w={size} h={h} radius={radius} ring />
      const box = { w: size, h, radius }
      const isVideo = spec.kind === 'thumb'
      return <RemoteArt key={art.uri} {...art} {...box} fallback={fallback} isVideo={isVideo} />
    }
    case 'site':
      return <CharBlock {...spec} w={size} h={size} radius={spec.radius ?? artRadius(size)} />
    case 'avatar':
      return <CharBlock {...spec} w={size} h={size} radius={size / 2} isRound />
    case 'folder':
      return <Folder size={size} radius={spec.radius ?? artRadius(size)} />
    case 'missing':
      return <Missing w={size} h={size} radius={spec.radius ?? artRadius(size)} icon={spec.icon} />
  }
}

type Box = { w: number; h: number; radius: number }

const boxStyle = ({ w, h, radius }: Box) => ({ width: w, height: h, borderRadius: radius })

type RemoteProps = Box & { uri: string; fallback?: Letter; isVideo: boolean }

function RemoteArt({ uri, fallback, isVideo, ...box }: RemoteProps) {
  const theme = useTheme()
  const [hasFailed, fail] = useFailure()
  if (hasFailed) {
    if (fallback) return <CharBlock {...fallback} {...box} />
    return <Missing {...box} icon={isVideo ? 'video' : 'headphones'} />
  }
  return (
    <View
      testID="art.remote"
      style={[boxStyle(box), styles.clipping, { boxShadow: theme.ring('cover') }]}
      aria-hidden
    >
      <Image
        source={http.mediaUrl(secureUri(uri))}
        // Without it, browsers briefly show their broken-image icon before the fallback.
        accessibilityLabel=""
        recyclingKey={uri}
        contentFit="cover"
        style={{ width: box.w, height: box.h }}
        onError={fail}
      />
    </View>
  )
}

const LETTER_SIZES = new Map([
  [18, 11],
  [44, 24],
  [52, 24],
  [72, 32],
  [80, 40],
  [96, 40],
])

/** Shows the first letter of a source that has no picture. */
function CharBlock({ char, bg, fg, isRound, ...box }: Letter & Box & { isRound?: boolean }) {
  const theme = useTheme()
  const side = Math.min(box.w, box.h)
  return (
    <View
      testID="art.char"
      style={[
        boxStyle(box),
        styles.centred,
        { backgroundColor: bg, boxShadow: theme.ring('cover') },
      ]}
      aria-hidden
    >
      <TaText
        wrap="nowrap"
        raw
        colorValue={fg}
        style={{
          family: isRound ? 'jp' : 'jpSerif',
          weight: isRound ? 700 : 600,
          size: LETTER_SIZES.get(side) ?? Math.round(side * 0.46),
        }}
      >
        {char}
      </TaText>
    </View>
  )
}

function Folder({ size, radius }: { size: number; radius: number }) {
  const { c } = useTheme()
  return (
    <View
      testID="art.folder"
      style={[
        boxStyle({ w: size, h: size, radius }),
        styles.centred,
        { backgroundColor: c.panel, borderWidth: 1, borderColor: c.track },
      ]}
    >
      <Icon name="folder" size={size >= 96 ? 44 : 24} color="text2" />
    </View>
  )
}

function Missing({ icon = 'headphones', ...box }: Box & { icon?: IconName }) {
  const { c } = useTheme()
  return (
    <View
      testID="art.missing"
      style={[
        boxStyle(box),
        styles.centred,
        { borderWidth: 1, borderStyle: 'dashed', borderColor: c.outline },
      ]}
    >
      <Icon name={icon} size={16} color="text3" />
    </View>
  )
}

const styles = StyleSheet.create({
  clipping: { overflow: 'hidden' },
  centred: { alignItems: 'center', justifyContent: 'center' },
})
