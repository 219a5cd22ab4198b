import { StyleSheet, View } from 'react-native'
import type { ArtName } from '@/design/art/Art'
import type { Letter } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { DemoBadge } from '@/ui/kit/tags'

type CoverTileProps = {
  /** Channels without a picture show a letter. */
  art: ArtName | { uri: string } | Letter
  size: 96 | 104
  title: string
  /** Position in the chart. */
  rank?: number
  demo?: boolean
  /** Shown below the title. */
  meta?: string
  tap?: ControlTapProps
}

export function CoverTile({ art, size, title, rank, demo, meta, tap }: CoverTileProps) {
  const { c } = useTheme()
  const isSmall = size === 96
  const column = [styles.tile, { width: size }]
  const content = (
    <>
      <View>
        <SourceArt
          {...(typeof art === 'object' && 'char' in art
            ? { kind: 'avatar', ...art }
            : { kind: 'cover', art })}
          size={size}
          radius={isSmall ? 12 : 16}
        />
        {rank !== undefined && (
          <View testID="cover.rank" style={[styles.rank, { backgroundColor: c.rankBadge }]}>
            <TaText style={{ family: 'mono', size: 12, weight: 600, color: 'text' }}>
              {String(rank)}
            </TaText>
          </View>
        )}
      </View>
      <View style={styles.title}>
        <TaText
          wrap={isSmall ? 'ellipsis' : 'wrap'}
          style={{
            family: 'jp',
            size: isSmall ? 12 : 13,
            weight: 700,
            lineHeight: isSmall ? 'normal' : 1.35,
            color: 'text',
          }}
        >
          {title}
        </TaText>
      </View>
      {demo && <DemoBadge />}
      {meta !== undefined && (
        <TaText style={{ family: 'cn', size: 12, weight: 400, color: 'text2' }}>{meta}</TaText>
      )}
    </>
  )
  return tap ? (
    <Tap {...tap} role="link" style={column}>
      {content}
    </Tap>
  ) : (
    <View style={column}>{content}</View>
  )
}

const styles = StyleSheet.create({
  tile: { gap: 8, flexShrink: 0 },
  // Eight characters fill the width exactly, but phones round glyph widths up to whole pixels.
  title: { marginRight: -3 },
  rank: {
    position: 'absolute',
    left: 6,
    bottom: 6,
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 22,
    height: 22,
    paddingHorizontal: 5,
    borderRadius: 11,
  },
})
