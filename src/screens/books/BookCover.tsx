import { Image } from 'expo-image'
import { StyleSheet, View } from 'react-native'
import type { Book } from '@/books/items'
import { secureUri } from '@/design/art/art-spec'
import { useFailure } from '@/design/art/use-failure'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { http } from '@/platform/http'

export const LARGE_COVER = 128

type Props = { book: Book; width: number }

/** A book's cover or a plain substitute, with icons for audio and text. */
export function BookCover({ book, width }: Props) {
  const { c } = useTheme()
  const size = { width, height: Math.round(width * 1.5) }
  const colors = { backgroundColor: c.panel, borderColor: c.line }
  return (
    <View testID="book.cover" style={[styles.frame, size, colors]}>
      {book.cover ? (
        <Picture key={book.cover} uri={book.cover} size={size} book={book} />
      ) : (
        <PlainCover book={book} width={width} />
      )}
      <View style={styles.badges}>
        {book.audio && <Badge icon="headphones" />}
        {book.text && <Badge icon="article" />}
      </View>
    </View>
  )
}

type PictureProps = { uri: string; size: { width: number; height: number }; book: Book }

function Picture({ uri, size, book }: PictureProps) {
  const [hasFailed, fail] = useFailure()
  if (hasFailed) return <PlainCover book={book} width={size.width} />
  return (
    <View aria-hidden>
      <Image
        source={http.mediaUrl(secureUri(uri))}
        accessibilityLabel=""
        recyclingKey={uri}
        contentFit="contain"
        style={size}
        onError={fail}
      />
    </View>
  )
}

function PlainCover({ book: { title, author }, width }: Props) {
  return (
    <View aria-hidden style={styles.plain}>
      <TaText
        raw
        align="center"
        wrap={{ clamp: 4 }}
        style={{
          family: 'jpSerif',
          size: width >= LARGE_COVER ? 16 : 13,
          weight: 600,
          lineHeight: 1.35,
          color: 'text',
        }}
      >
        {title}
      </TaText>
      {author !== '' && (
        <TaText
          align="center"
          wrap="ellipsis"
          style={{ family: 'jp', size: 11, weight: 400, color: 'text3' }}
        >
          {author}
        </TaText>
      )}
    </View>
  )
}

function Badge({ icon }: { icon: IconName }) {
  const fill = { backgroundColor: useTheme().c.rankBadge }
  return (
    <View testID={`book.mark.${icon}`} style={[styles.badge, fill]}>
      <Icon name={icon} size={12} />
    </View>
  )
}

const styles = StyleSheet.create({
  frame: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    borderWidth: 1,
    overflow: 'hidden',
  },
  plain: { alignSelf: 'stretch', gap: 6, paddingHorizontal: 8, paddingBottom: 16 },
  badges: { position: 'absolute', left: 6, bottom: 6, flexDirection: 'row', gap: 4 },
  badge: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
  },
})
