import { useIsFocused } from 'expo-router'
import { useCallback, useDeferredValue, useLayoutEffect, useRef, useState } from 'react'
import { type ScrollView, StyleSheet, View } from 'react-native'
import { getItem } from '@/core/db/accessors/items'
import { db } from '@/core/db/open'
import { sceneNow, useScene } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'
import { useRequestedCode, useSwitchRequest } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { LIKED_ID, PLAYLIST_TEXT } from '@/playback/queue/playlist-model'
import { playlists, usePlaylists } from '@/playback/queue/playlists'
import { Button } from '@/ui/kit/buttons'
import { HelpButton } from '@/ui/kit/help-button'
import { BottomFade, Screen } from '@/ui/kit/screen'
import type { SegmentOption, Where } from '@/ui/kit/segment-content'
import { Segmented } from '@/ui/kit/segmented'
import { BarEnd, LargeTitle, TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { FrostPill, SkinSegmented, SkinTitle } from '@/ui/skin/frost-kit'
import { PageBackdrop } from '@/ui/skin/surfaces'
import { ClipBook } from './clips/ClipBook'
import { type Book, type BookState, codeOf, firstState, nextState, type Overlay } from './codes'
import { LineBook } from './lines/LineBook'
import { useSavedCounts } from './model/saved-records'
import { PlaylistBook } from './playlists/PlaylistBook'
import { useClipsTab, useLinesTab } from './saved-state'
import { WordBook } from './words/WordBook'

/** After that a wish to see the lines is over. */
const LINES_ASKED_MS = 2000

/** The designed screens have only these books. */
const hasControls = (book: Book) => book === 'lines' || book === 'words'

const isLinesAsked = () => Date.now() - useLinesTab.getState().at < LINES_ASKED_MS

/** What the user has kept: lists of items, lines, words and pieces of text. */
export function SavedScreen() {
  const requested = useRequestedCode('saved')
  const params = usePageParams<{ book?: string; overlay?: string }>()
  const isScene = useScene()
  const [state, setState] = useState(() => {
    const asked = { requested, params, isScene, isLinesAsked: isLinesAsked() }
    const isAsked = isScene || requested !== null || asked.isLinesAsked
    const reloaded = isAsked ? null : keptOverReload<Book>('saved')
    return reloaded ? { book: reloaded, overlay: null } : firstState(asked)
  })
  useKeepOverReload('saved', state.book)
  const book = isScene && !hasControls(state.book) ? 'lines' : state.book
  // Thousands of lines take a while to read. The choice is seen before.
  const open = useDeferredValue(book)
  const code = codeOf({ ...state, book })
  useSwitchRequest({
    route: 'saved',
    focused: useIsFocused(),
    code,
    onSwitch: next => show(nextState(state, next, { isScene, isLinesAsked: isLinesAsked() })),
  })
  useClipsAsk(() => show({ book: 'clips', overlay: null }))
  const hasLists = usePlaylists(({ loaded }) => loaded)
  // Read later, the lists would push down what is on show. Those of the next user have yet to be.
  useLayoutEffect(() => {
    if (!isScene && !hasLists) playlists.get()
  }, [isScene, hasLists])
  const counts = useCounts()
  const page = useRef<ScrollView>(null)
  const startAtTop = () => page.current?.scrollTo({ y: 0, animated: false })
  function show(next: BookState): void {
    if (next.book !== state.book) startAtTop()
    setState(next)
  }

  const setOverlay = useCallback((overlay: Overlay) => setState(now => ({ ...now, overlay })), [])
  return (
    <CodeGate code={code} requested={requested}>
      <Screen
        code={code}
        bottomInset={layout.barRoom}
        backdrop={!isScene && <PageBackdrop />}
        chrome={isScene && <BottomFade height={layout.barRoom} />}
        keyboardTaps="handled"
        scrollHandle={page}
      >
        <TopBar right={<WriteButton isHidden={!hasControls(book)} />} />
        {isScene ? <LargeTitle demo text="收藏" /> : <SkinTitle text="收藏" />}
        <Books book={book} counts={counts} onChoose={next => show({ book: next, overlay: null })} />
        {open === 'playlists' && <PlaylistBook onTurn={startAtTop} />}
        {open === 'lines' && <LineBook overlay={state.overlay} setOverlay={setOverlay} />}
        {open === 'words' && <WordBook overlay={state.overlay} setOverlay={setOverlay} />}
        {open === 'clips' && <ClipBook />}
      </Screen>
    </CodeGate>
  )
}

/** The designed screens have no clips, and drop the wish to see them. */
function useClipsAsk(show: () => void): void {
  const isAsked = useClipsTab(({ ask }) => ask)
  useLayoutEffect(() => {
    if (!isAsked) return
    useClipsTab.setState({ ask: false })
    if (!sceneNow()) show()
  })
}

function WriteButton({ isHidden }: { isHidden: boolean }) {
  const look = { icon: 'edit', label: '写卡片', tap: { k: 'write' } } as const
  const isScene = useScene()
  if (isHidden && !isScene) return null
  return (
    <BarEnd>
      {isScene ? <Button variant="outline" height={32} {...look} /> : <FrostPill {...look} />}
    </BarEnd>
  )
}

const HERE = { icon: 'whereLocal', label: '只在这台手机' } as const
const ONLY_HERE = '只存在这台手机上。'

const WHERE = {
  playlists: { ...HERE, tip: ONLY_HERE },
  clips: { ...HERE, tip: ONLY_HERE },
  lines: {
    ...HERE,
    tip: '原文只存在这台手机上。打开「同步 YouTube 的句子」后，YouTube 的句子在其他设备上也列得出来，只带视频和时间。',
  },
  words: {
    icon: 'whereAccount',
    label: '跟账号同步',
    tip: '单词跟着账号同步，换设备也在；收藏时的原句只留在收它的那台设备上。',
  },
} satisfies Record<Book, Where>

const HELP = {
  playlists: ONLY_HERE,
  clips: ONLY_HERE,
  lines: '只存在这台手机上；YouTube 的句子能开同步。',
  words: WHERE.words.tip,
}

const LABELS: Record<Book, string> = {
  playlists: PLAYLIST_TEXT.tab,
  lines: '句子',
  words: '单词',
  clips: '摘录',
}

function useCounts(): Record<Book, number> {
  // The built-in list is always there. What it holds may be gone from the library.
  const lists = usePlaylists(
    state =>
      state.lists.filter(({ id, keys }) => id !== LIKED_ID || keys.some(key => getItem(db, key)))
        .length,
  )
  return { ...useSavedCounts(), playlists: lists }
}

type BooksProps = {
  book: Book
  counts: Record<Book, number>
  onChoose: (book: Book) => void
}

function Books({ book, counts, onChoose }: BooksProps) {
  const isScene = useScene()
  const books: readonly Book[] = isScene
    ? ['lines', 'words']
    : ['playlists', 'lines', 'words', 'clips']
  const options = books.map((key): SegmentOption => {
    const onPress = () => onChoose(key)
    return {
      label: LABELS[key],
      count: counts[key],
      where: WHERE[key],
      tap: hasControls(key) ? { k: `book.${key}`, onPress } : { label: LABELS[key], onPress },
    }
  })
  const choice = { accessibilityLabel: '收藏的种类', options, value: books.indexOf(book) }
  return (
    <View style={styles.books}>
      {isScene ? (
        <Segmented grow {...choice} />
      ) : (
        <SkinSegmented {...choice} style={styles.switcher} />
      )}
      <HelpButton
        skin={!isScene}
        tip={HELP[book]}
        tap={hasControls(book) ? { k: 'help' } : { label: '说明' }}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  books: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 12,
    marginHorizontal: 16,
  },
  switcher: { flex: 1 },
})
