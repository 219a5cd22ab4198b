import { memo, type Ref, useMemo } from 'react'
import { StyleSheet, View } from 'react-native'
import { isWordText } from '@/analysis/blocks'
import type { StudyCue } from '@/analysis/item-study'
import { useShared } from '@/core/db/use-shared'
import { OverlayPageCode } from '@/nav/page-code'
import type { ControlTapProps } from '@/nav/tap'
import { keptView } from '@/ui/kit/kept-view'
import { TextPart } from '@/ui/kit/long-rows'
import { useNamedGroup } from '@/ui/kit/named-group'
import { ArticleFigure, SkinStudyCard, SkinStudyLine } from '@/ui/pages/article'
import { shownChinese } from './chinese-line'
import { tokensOf } from './cue-parts'
import type { PageActs } from './page-acts'
import { useShownRows } from './shown-rows'
import type { ArticleRow, ArticleView } from './types'
import type { ArticlePage } from './use-article-page'
import type { RowMarks } from './use-silent-place'

// An article sentence by sentence. The current one shows its words and its Chinese.

type Props = {
  page: ArticlePage
  /** Of the row that is being read. */
  currentRef?: Ref<View>
  onCurrentLayout?: () => void
  marks?: RowMarks
}

const ROWS_PER_MARK = 5

/** Rows that are drawn at once beyond the current one. */
export const BEYOND_CURRENT = 10

/** The designed gestures of the page, which has no others while something lies over it. */
const GESTURE = { word: { ot: 0 }, otherRow: { ot: 1 }, menu: { ot: 2 } }
const gestureOf = (page: ArticlePage, name: keyof typeof GESTURE) =>
  page.code === 'H53' ? GESTURE[name] : undefined

const ROWS_PER_PART = 25

/** Pictures stand between the parts: how much room they take isn't known before they are there. */
function partsOf({ lines, images = [] }: ArticleView): ArticleRow[][] {
  const pictured = new Set(images.map(({ at }) => at))
  const parts: ArticleRow[][] = []
  for (const row of lines) {
    const part = parts.at(-1)
    if (part && part.length < ROWS_PER_PART && !pictured.has(row.index)) part.push(row)
    else parts.push([row])
  }
  return parts
}

export function Rows({ page, currentRef, onCurrentLayout, marks }: Props) {
  const { view, act, isStudy, code } = page
  const { key, lines, images = [] } = view
  const shown = useShownRows(lines.length, key, (page.row?.index ?? 0) + BEYOND_CURRENT)
  const parts = useShared([lines, view.images], () => partsOf(view))
  const current = isStudy ? page.row?.index : undefined
  const figuresAt = (at: number) =>
    images.flatMap(({ src, alt, ...image }, i) =>
      image.at === at ? [<ArticleFigure key={i.toString()} small src={src} alt={alt} />] : [],
    )
  const drawRow = (row: ArticleRow) => [
    marks && row.index % ROWS_PER_MARK === 0 && (
      <Mark key={`mark ${row.no}`} row={row.index} marks={marks} />
    ),
    row.index === current ? (
      <View key={row.no} ref={currentRef} onLayout={onCurrentLayout} collapsable={false}>
        <SkinStudyCard
          no={row.no}
          saved={row.saved}
          tokens={tokensOf(row.cue, true)}
          {...currentTaps(page, row)}
        />
      </View>
    ) : (
      <OtherLine
        key={row.no}
        index={row.index}
        no={row.no}
        cue={row.cue}
        saved={row.saved}
        past={current !== undefined && row.index < current}
        act={isStudy ? act : undefined}
        isGesture={code === 'H53' && row.index === firstOther(current)}
      />
    ),
  ]
  return (
    // Thousands of rows needn't be drawn again for a page that comes over theirs.
    <OverlayPageCode value={code}>
      <View {...useNamedGroup('正文')} style={styles.body}>
        {parts.flatMap(rows => {
          const start = rows[0]!.index
          if (start >= shown) return []
          // With its neighbours: the page can go there at once, and finds all around it in place.
          const isKept = current !== undefined && Math.abs(current - start) <= 2 * ROWS_PER_PART
          return [
            ...figuresAt(start),
            <TextPart key={`from ${start}`} content={rows} isKept={isKept}>
              {() => rows.flatMap(drawRow)}
            </TextPart>,
          ]
        })}
        {shown === lines.length && figuresAt(shown)}
        {marks && shown === lines.length && <Mark row={shown} marks={marks} />}
      </View>
    </OverlayPageCode>
  )
}

function Mark({ row, marks }: { row: number; marks: RowMarks }) {
  const place = useMemo(() => keptView(marks, row), [row, marks])
  return <View ref={place} collapsable={false} style={styles.mark} />
}

export const firstOther = (current: number | undefined) => (current === 0 ? 1 : 0)

export function currentTaps(page: ArticlePage, row: ArticleRow) {
  const { act, zhMode, ui, chineseOf } = page
  const openMenu = () => act.openMenu(row.index)
  const isWord = row.cue.analysis.blocks.map(({ top }) => isWordText(top))
  const menu = gestureOf(page, 'menu')
  return {
    ...shownChinese(row.index, chineseOf(row), zhMode, ui),
    tap: menu ? { ...menu, onPress: openMenu } : { onLongPress: openMenu },
    wordTap: (word: number): ControlTapProps | undefined =>
      isWord[word]
        ? {
            ...(word === isWord.indexOf(true) && gestureOf(page, 'word')),
            onPress: () => act.lookUp(word),
            onLongPress: openMenu,
          }
        : undefined,
  }
}

type LineProps = Pick<ArticleRow, 'index' | 'no' | 'saved'> & {
  cue: StudyCue
  /** Comes before the current row. */
  past: boolean
  /** Absent where the rows are only there to be read. */
  act: PageActs | undefined
  /** Stands for all rows in the design. */
  isGesture: boolean
}

type LineTap = Pick<LineProps, 'act' | 'index' | 'isGesture'>

export const lineTap = ({ act, index, isGesture }: LineTap) =>
  act && {
    ...(isGesture && GESTURE.otherRow),
    onPress: () => act.seek(index),
    onLongPress: () => act.openMenu(index),
  }

const OtherLine = memo(function OtherLine({ no, cue, past, saved, ...tap }: LineProps) {
  return <SkinStudyLine no={no} cue={cue} past={past} saved={saved} tap={lineTap(tap)} />
})

const styles = StyleSheet.create({
  // Without a height it would have no place.
  mark: { height: 1, marginBottom: -1 },
  body: { marginTop: 16, marginHorizontal: 14 },
})
