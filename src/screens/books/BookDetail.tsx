import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ShelfEntry } from '@/books/reading-shelf'
import { bookAudio } from '@/books/service/recording'
import { TaText } from '@/design/text/TaText'
import { MaybeTap } from '@/ui/kit/maybe-tap'
import { Segmented } from '@/ui/kit/segmented'
import { useFold } from '@/ui/kit/use-fold'
import { AudioChapters } from './AudioChapters'
import { BookCover, LARGE_COVER } from './BookCover'
import { type BookSide, type OpenBook, useBooksSheet } from './model/books-sheet'
import { kindsLabel } from './model/labels'
import { loadBookText } from './model/open-chapter'
import { useLoaded } from './model/use-loaded'
import { TextChapters } from './TextChapters'

type Props = { open: OpenBook; entry: ShelfEntry | undefined }

/** A book with its chapters, to hear or to read. */
export function BookDetail({ open, entry }: Props) {
  const { book, side } = open
  const { title, author, audio, text } = book
  const recording = useLoaded(audio && String(audio.librivoxId), () => bookAudio(audio!.librivoxId))
  const chapters = useLoaded(side === 'text' ? book.id : null, () => loadBookText(book))
  const about = (recording.state === 'ready' && recording.value.about) || book.about
  const show = (side: BookSide) => useBooksSheet.getState().patch({ book: { ...open, side } })
  return (
    <>
      <View style={styles.head}>
        <View style={styles.cover}>
          <BookCover book={book} width={LARGE_COVER} />
        </View>
        <TaText
          align="center"
          style={{ family: 'jp', size: 18, weight: 700, lineHeight: 1.35, color: 'text' }}
        >
          {title}
        </TaText>
        {author !== '' && (
          <TaText
            align="center"
            style={{ family: 'jp', size: 13, weight: 400, lineHeight: 1.4, color: 'text2' }}
          >
            {author}
          </TaText>
        )}
        <TaText style={{ family: 'cn', size: 12, weight: 400, lineHeight: 1.4, color: 'text3' }}>
          {kindsLabel(book)}
        </TaText>
      </View>
      {about && <Summary text={about} />}
      {audio && text && (
        <Segmented
          accessibilityLabel="听还是读"
          value={side === 'audio' ? 0 : 1}
          options={[
            { label: '听', tap: { onPress: () => show('audio') } },
            { label: '读', tap: { onPress: () => show('text') } },
          ]}
          style={styles.sides}
        />
      )}
      {side === 'audio' ? (
        <AudioChapters open={open} recording={recording} />
      ) : (
        <TextChapters open={open} text={chapters} last={entry?.chapter ?? -1} />
      )}
    </>
  )
}

function Summary({ text }: { text: string }) {
  const [isWhole, setIsWhole] = useState(false)
  const { isLong, fold } = useFold(text, 3, isWhole)
  return (
    <MaybeTap
      tap={
        isLong
          ? {
              labelOverride: isWhole ? '收起简介' : '展开简介',
              expanded: isWhole,
              onPress: () => setIsWhole(!isWhole),
            }
          : null
      }
      style={styles.summary}
    >
      <TaText
        {...fold}
        style={{ family: 'jp', size: 14, weight: 400, lineHeight: 1.65, color: 'text2' }}
      >
        {text}
      </TaText>
    </MaybeTap>
  )
}

const styles = StyleSheet.create({
  cover: { marginBottom: 8 },
  head: { alignItems: 'center', gap: 6, paddingHorizontal: 20 },
  summary: { marginTop: 16, marginHorizontal: 20 },
  sides: { marginTop: 20, marginHorizontal: 16 },
})
