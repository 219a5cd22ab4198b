import { useIsFocused, useLocalSearchParams } from 'expo-router'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSavedLines, useSavedWords } from '@/core/db/live-queries'
import { useDemo } from '@/core/state/demo'
import { sceneNow, useScene } from '@/core/state/frozen'
import { CodeGate } from '@/nav/code-gate'
import type { ScreenCode } from '@/nav/codes'
import { useRequestedCode, useSwitchRequest } from '@/nav/page-code'
import { PLAYLIST_TEXT } from '@/playback/queue/playlist-model'
import { playlists, usePlaylists } from '@/playback/queue/playlists'
import { Button } from '@/ui/kit/buttons'
import { HelpButton } from '@/ui/kit/help-button'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { Segmented } from '@/ui/kit/segmented'
import { LargeTitle, TopBar } from '@/ui/kit/top-bar'
import type { SegmentOption, Where } from '@/ui/kit/where-mark'
import { FrostPill, SkinSegmented, SkinTitle } from '@/ui/skin/frost-kit'
import { PageBackdrop } from '@/ui/skin/surfaces'
import { type Book, type BookState, codeOf, type Overlay, stateOf } from './codes'
import { LineBook } from './lines/LineBook'
import { PlaylistBook } from './playlists/PlaylistBook'
import { useLinesTab } from './saved-state'
import { WordBook } from './words/WordBook'

const BAR_ROOM = 170
/** After that a wish to see the lines is over. */
const LINES_ASKED_MS = 2000

const isLinesAsked = () => Date.now() - useLinesTab.getState().at < LINES_ASKED_MS

/** To users the tab as a whole has the code of its lines. */
const stateFor = (code: ScreenCode): BookState =>
  code === 'H42' && !sceneNow() && !isLinesAsked()
    ? { book: 'playlists', overlay: null }
    : stateOf(code)

/** What the user has kept: lists of items, lines and words. */
export function SavedScreen() {
  const requested = useRequestedCode('saved')
  const { book: asked } = useLocalSearchParams<{ book?: string }>()
  const isScene = useScene()
  const [state, setState] = useState(() => {
    if (requested && requested !== 'H42') return stateOf(requested)
    if (asked === 'words' || asked === 'lines') return { book: asked, overlay: null } as BookState
    return stateFor('H42')
  })
  const book = isScene && state.book === 'playlists' ? 'lines' : state.book
  const code = codeOf({ ...state, book })
  useSwitchRequest({
    route: 'saved',
    focused: useIsFocused(),
    code,
    onSwitch: next => setState(stateFor(next)),
  })
  useEffect(() => {
    if (!isScene) playlists.get()
  }, [isScene])

  const setOverlay = (overlay: Overlay) => setState({ book, overlay })
  return (
    <CodeGate code={code} requested={requested}>
      <Screen
        code={code}
        bottomInset={BAR_ROOM}
        backdrop={!isScene && <PageBackdrop />}
        chrome={isScene && <BottomFade height={BAR_ROOM} />}
      >
        <TopBar right={<WriteButton isHidden={book === 'playlists'} />} />
        {isScene ? <LargeTitle demo text="收藏" /> : <SkinTitle text="收藏" />}
        <Books book={book} onChoose={next => setState({ book: next, overlay: null })} />
        {book === 'playlists' && <PlaylistBook />}
        {book === 'lines' && <LineBook overlay={state.overlay} setOverlay={setOverlay} />}
        {book === 'words' && <WordBook overlay={state.overlay} setOverlay={setOverlay} />}
      </Screen>
    </CodeGate>
  )
}

function WriteButton({ isHidden }: { isHidden: boolean }) {
  const tap = { k: 'write' }
  if (useScene())
    return <Button variant="outline" height={32} icon="edit" label="写卡片" tap={tap} />
  return isHidden ? null : <FrostPill icon="edit" label="写卡片" tap={tap} />
}

const HERE = { icon: 'whereLocal', label: '只在这台手机' } as const
const ONLY_HERE = '只存在这台手机上。'

const WHERE = {
  playlists: { ...HERE, tip: ONLY_HERE },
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
  lines: '只存在这台手机上；YouTube 的句子能开同步。',
  words: WHERE.words.tip,
}

const LABELS: Record<Book, string> = {
  playlists: PLAYLIST_TEXT.tab,
  lines: '句子',
  words: '单词',
}

function useCounts(): Record<Book, number> {
  const demo = useDemo()
  const lines = useSavedLines().length
  const words = useSavedWords().length
  const lists = usePlaylists(state => state.lists.length)
  return useScene()
    ? { playlists: 0, lines: demo.savedLines.length, words: demo.wordBook.total }
    : { playlists: lists, lines, words }
}

function Books({ book, onChoose }: { book: Book; onChoose: (book: Book) => void }) {
  const isScene = useScene()
  const counts = useCounts()
  const books: readonly Book[] = isScene ? ['lines', 'words'] : ['playlists', 'lines', 'words']
  const options = books.map((key): SegmentOption => {
    const onPress = () => onChoose(key)
    return {
      label: LABELS[key],
      count: counts[key],
      where: WHERE[key],
      tap: key === 'playlists' ? { label: LABELS[key], onPress } : { k: `book.${key}`, onPress },
    }
  })
  const Switcher = isScene ? Segmented : SkinSegmented
  return (
    <View style={styles.books}>
      <View style={styles.switcher}>
        <Switcher accessibilityLabel="收藏的种类" options={options} value={books.indexOf(book)} />
      </View>
      <HelpButton
        skin={!isScene}
        tip={HELP[book]}
        tap={book === 'playlists' ? { label: '说明' } : { k: 'help' }}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  books: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    marginHorizontal: 16,
  },
  switcher: { flex: 1 },
})
