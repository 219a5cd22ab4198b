import { memo, useCallback, useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useScene } from '@/core/state/frozen'
import { asIs } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { ShowMoreRow } from '@/player/parts/point-list'
import { controlOf } from '@/registry'
import { Button } from '@/ui/kit/buttons'
import { GroupHead } from '@/ui/kit/list-rows'
import { LongRows } from '@/ui/kit/long-rows'
import { type Anchor, measureAnchor } from '@/ui/kit/overlays/more-menu'
import { Panel, SectionHeader } from '@/ui/kit/panel'
import { HScroll } from '@/ui/kit/screen'
import { FilterChip } from '@/ui/kit/tags'
import { SkinChip, SkinGroup } from '@/ui/skin/frost-kit'
import { SavedLineRow } from '@/ui/transcript/SavedLineRow'
import type { Overlay } from '../codes'
import { FRESH_SHOWN, unsaveLine, useLineBook } from '../model/line-book'
import type { LineGroup, SavedLineView } from '../model/line-view'
import { NothingSaved } from '../NothingSaved'
import { useSavedUi } from '../saved-ui'
import { useBookTaps } from '../taps'
import { UnsaveSheet } from '../UnsaveSheet'
import { useOverlayTarget } from '../use-overlay-target'
import { ElsewhereLines } from './ElsewhereLines'
import { hearSaved } from './hear-saved'
import { LineMenu } from './LineMenu'

type Props = {
  overlay: Overlay
  setOverlay: (overlay: Overlay) => void
}

/** The lines that the user has saved. */
export function LineBook({ overlay, setOverlay }: Props) {
  const isScene = useScene()
  const { cat, line: picked } = useSavedUi()
  const book = useLineBook(cat)
  const { fresh, seenTotal, groups, all } = book
  const isEmpty = fresh.length === 0 && seenTotal === 0
  const close = useCallback(() => setOverlay(null), [setOverlay])
  const target = useOverlayTarget({
    rows: all,
    picked,
    designed: fresh[0] ?? all[0],
    isOpen: overlay !== null,
    onClose: close,
  })
  const rows = useMeasuredRows(overlay === 'menu' ? target?.key : undefined)

  const onMenu = useCallback(
    ({ key }: SavedLineView) => {
      useSavedUi.setState({ line: key })
      setOverlay('menu')
    },
    [setOverlay],
  )
  const row = { keepView: rows.keepView, onMenu }
  return (
    <>
      {fresh.length > 0 && <FreshLines lines={fresh} {...row} />}
      {seenTotal > 0 && (
        <>
          <SectionHeader title="看过的" count={seenTotal} align="baseline" style={styles.section} />
          <Categories total={seenTotal} cats={book.cats} />
          {groups.map((group, i) => (
            <SeenGroup
              key={group.key}
              group={group}
              firstRow={groups.slice(0, i).reduce((sum, { rows }) => sum + rows.length, 0)}
              {...row}
            />
          ))}
        </>
      )}
      {!isScene && <ElsewhereLines none={isEmpty && <NothingSaved />} />}
      {overlay === 'menu' && target && (
        <LineMenu line={target} place={rows.place} onClose={close} />
      )}
      {overlay === 'unsave' && target && (
        <UnsaveSheet
          title="取消收藏这句？"
          line="这句只存在这台手机上，取消后找不回来。"
          onUnsave={() => {
            unsaveLine(target)
            useSavedUi.setState({ line: null })
          }}
          onClose={close}
        />
      )}
    </>
  )
}

/** Where the row of the menu stands in the window. */
function useMeasuredRows(key: string | undefined) {
  const views = useRef(new Map<string, View>())
  const [place, setPlace] = useState<Anchor | null>(null)
  useEffect(() => {
    setPlace(null)
    if (key !== undefined) measureAnchor(views.current.get(key) ?? null, setPlace)
  }, [key])
  const keepView = useCallback((row: string, view: View | null) => {
    if (view) views.current.set(row, view)
    else views.current.delete(row)
  }, [])
  return { place, keepView }
}

type RowProps = {
  keepView: (key: string, view: View | null) => void
  onMenu: (line: SavedLineView) => void
}

const ROW = 60

type FreshProps = RowProps & { lines: readonly SavedLineView[] }

function FreshLines({ lines, ...row }: FreshProps) {
  const isScene = useScene()
  const { leadTo, tap } = useBookTaps()
  const { moreFresh } = useSavedUi()
  const hidden = moreFresh ? 0 : Math.max(0, lines.length - FRESH_SHOWN)
  const shown = moreFresh ? lines : lines.slice(0, FRESH_SHOWN)
  const Group = isScene ? Panel : SkinGroup
  return (
    <>
      <View style={styles.freshHead}>
        <TaText style={{ family: 'cn', size: 15, weight: 700, color: 'text' }}>
          {`新收的 ${lines.length} 句`}
        </TaText>
        <Button
          variant="primary"
          height={34}
          icon="play"
          label="开始精听"
          tap={isScene ? leadTo('listen', lines[0]!.queue) : tap('listen', () => hearSaved(lines))}
        />
      </View>
      <Group accessibilityLabel="新收的句子">
        <LongRows
          rows={shown}
          keyOf={({ key }) => key}
          rowHeight={ROW}
          renderRow={(line, i) => (
            <LineRow
              line={line}
              index={i}
              divider={isScene && (i < shown.length - 1 || hidden > 0)}
              {...row}
            />
          )}
        />
        {hidden > 0 && (
          <ShowMoreRow
            tall
            label={`还有 ${hidden} 句`}
            tap={{
              k: 'fresh.more',
              onPress: () => useSavedUi.setState({ moreFresh: true }),
            }}
          />
        )}
      </Group>
    </>
  )
}

type CategoriesProps = { total: number; cats: ReturnType<typeof useLineBook>['cats'] }

function Categories({ total, cats }: CategoriesProps) {
  const { cat: chosen } = useSavedUi()
  const Chip = useScene() ? FilterChip : SkinChip
  if (cats.length === 0) return null
  const choose = (cat: typeof chosen) => ({
    k: controlOf('H42', `cat.${cat}`)?.name,
    onPress: () => useSavedUi.setState({ cat: cat === chosen ? 'all' : cat }),
  })
  return (
    <HScroll contentStyle={styles.chips}>
      <Chip label="全部" count={total} on={chosen === 'all'} tap={choose('all')} />
      {cats.map(({ cat, label, n }) => (
        <Chip key={cat} label={label} count={n} dot={cat} on={cat === chosen} tap={choose(cat)} />
      ))}
    </HScroll>
  )
}

/** `firstRow` counts the rows of the groups before it. */
function SeenGroup(props: RowProps & { group: LineGroup; firstRow: number }) {
  const { group, firstRow, ...row } = props
  const isScene = useScene()
  const Group = isScene ? Panel : SkinGroup
  return (
    <>
      <GroupHead group={group} />
      <Group accessibilityLabel={`${asIs(group.title)}里收的句子`}>
        {group.rows.map((line, i) => (
          <LineRow
            key={line.key}
            line={line}
            index={firstRow + i}
            divider={isScene && i < group.rows.length - 1}
            {...row}
          />
        ))}
      </Group>
    </>
  )
}

type LineRowProps = RowProps & {
  line: SavedLineView
  /** Its place among the new lines, or among the others. */
  index: number
  divider: boolean
}

const LineRow = memo(function LineRow(props: LineRowProps) {
  const { line, index, divider, keepView, onMenu } = props
  const { seen, no, sub, runs, kanjiLine, zh, open, queue, card } = line
  const { leadTo } = useBookTaps()
  const look = seen
    ? ({
        variant: 'seen',
        zh,
        tap: leadTo(`seen.${index}.open`, open),
        cardTap: leadTo(`seen.${index}.card`, { code: 'H44', params: card }),
      } as const)
    : ({ variant: 'new', tap: leadTo(`fresh.${index}`, queue) } as const)
  return (
    <View ref={view => keepView(line.key, view)}>
      <SavedLineRow
        {...look}
        no={no}
        sub={sub}
        runs={runs()}
        kanjiLine={kanjiLine}
        longPressTap={{ onPress: () => onMenu(line) }}
        divider={divider}
      />
    </View>
  )
})

const styles = StyleSheet.create({
  freshHead: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 19,
    marginBottom: 5,
    marginHorizontal: 20,
  },
  chips: { gap: 8, paddingHorizontal: 16 },
  section: { marginTop: 18, marginBottom: 6, marginHorizontal: 20 },
})
