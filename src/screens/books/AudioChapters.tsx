import { bookSourceKey, resumeAudioAt } from '@/books/items'
import type { BookAudio } from '@/books/sources/librivox'
import { NO_LIMIT } from '@/core/db/accessors/items'
import { useItemsOf } from '@/core/db/live-queries'
import { durationLabel } from '@/core/labels'
import { VirtualList } from '@/ui/kit/virtual-list'
import { ChapterList } from './ChapterList'
import { CHAPTER_ROW, ChapterRow } from './ChapterRow'
import type { OpenBook } from './model/books-sheet'
import { playChapter } from './model/open-chapter'
import type { Loaded } from './model/use-loaded'

type Props = { open: OpenBook; recording: Loaded<BookAudio> }

export function AudioChapters({ open, recording }: Props) {
  const startedItems = useItemsOf(bookSourceKey(open.book.id), NO_LIMIT)
  return (
    <ChapterList
      title="朗读"
      loaded={recording}
      countOf={({ chapters }) => `${chapters.length} 段`}
      failedText="录音暂时取不到"
    >
      {({ chapters }) => {
        const rowOf = (at: number) => {
          const { title, secs } = chapters[at]!
          return {
            icon: 'play' as const,
            title,
            trailing: secs === null ? undefined : durationLabel(secs),
            onOpen: () => playChapter(open, chapters, at),
          }
        }
        const next = resumeAudioAt(startedItems, chapters.length)
        return (
          <>
            {next !== null && <ChapterRow {...rowOf(next)} lead="接着听" verb="接着听" divider />}
            <VirtualList
              rows={chapters}
              keyOf={({ audioUrl }) => audioUrl}
              rowHeight={CHAPTER_ROW}
              renderRow={(_, at) => (
                <ChapterRow {...rowOf(at)} verb="播放" divider={at < chapters.length - 1} />
              )}
            />
          </>
        )
      }}
    </ChapterList>
  )
}
