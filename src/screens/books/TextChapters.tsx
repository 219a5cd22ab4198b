import { StyleSheet, View } from 'react-native'
import type { LoadedText } from '@/books/service/text'
import { chapterLength } from '@/books/sources/chapters'
import { chapterName } from '@/books/text-chapters'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { VirtualList } from '@/ui/kit/virtual-list'
import { minutesLabel, readMinutesOf } from '../article/labels'
import { ChapterList } from './ChapterList'
import { CHAPTER_ROW, ChapterRow } from './ChapterRow'
import type { OpenBook } from './model/books-sheet'
import { failureText } from './model/labels'
import { readChapter } from './model/open-chapter'
import type { Loaded } from './model/use-loaded'

type Props = {
  open: OpenBook
  text: Loaded<LoadedText>
  /** Index of the chapter read last; -1 for none. */
  last: number
}

export function TextChapters({ open, text, last }: Props) {
  return (
    <>
      <ChapterList
        title="正文"
        loaded={text}
        countOf={({ chapters }) => (chapters.length > 1 ? `${chapters.length} 章` : '')}
        failedText="正文暂时取不到"
      >
        {({ chapters }) => {
          const rowOf = (at: number) => ({
            title: chapterName(chapters[at]!.title, at),
            onOpen: () => readChapter(open, chapters, at),
          })
          return (
            <>
              {chapters[last] && (
                <ChapterRow {...rowOf(last)} icon="play" lead="接着读" verb="接着读" divider />
              )}
              <VirtualList
                rows={chapters}
                keyOf={(_, at) => String(at)}
                rowHeight={CHAPTER_ROW}
                renderRow={(chapter, at) => (
                  <ChapterRow
                    {...rowOf(at)}
                    icon="article"
                    trailing={minutesLabel(readMinutesOf(chapterLength(chapter)))}
                    verb="读"
                    divider={at < chapters.length - 1}
                  />
                )}
              />
            </>
          )
        }}
      </ChapterList>
      {text.state === 'ready' && text.value.saveFailure && (
        <View style={styles.unsaved}>
          <TaText style={{ ...typo.caption, color: 'text3' }}>
            {`没存到这台手机上，下次打开要重新取：${failureText(text.value.saveFailure)}`}
          </TaText>
        </View>
      )}
    </>
  )
}

const styles = StyleSheet.create({ unsaved: { marginTop: 8, marginHorizontal: 20 } })
