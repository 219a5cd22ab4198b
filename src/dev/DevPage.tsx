import type { ComponentType } from 'react'
import { Text } from 'react-native'
import { usePageParams } from '@/nav/page-params'
import { FeedsLab } from './FeedsLab'
import { Controls } from './gallery/Controls'
import { Frames } from './gallery/Frames'
import { Gallery } from './gallery/Gallery'
import { IconsAndArt } from './gallery/IconsAndArt'
import { LongList } from './gallery/LongList'
import { Look } from './gallery/Look'
import { Overlays } from './gallery/Overlays'
import { PageSkins } from './gallery/PageSkins'
import { PlayerChrome } from './gallery/PlayerChrome'
import { Rows } from './gallery/Rows'
import { SkinLab } from './gallery/SkinLab'
import { KeyboardPracticeLab } from './keyboard-practice/KeyboardPracticeLab'
import { LibraryLab } from './LibraryLab'
import { PlatformLab } from './PlatformLab'
import { PlaybackLab } from './PlaybackLab'
import { TextLab } from './TextLab'
import { TextLinesLab } from './TextLinesLab'
import { TokenizerLab } from './TokenizerLab'
import { UiLangLab } from './UiLangLab'

const PAGES: Record<string, ComponentType> = {
  controls: Controls,
  feeds: FeedsLab,
  frames: Frames,
  gallery: Gallery,
  'icons-and-art': IconsAndArt,
  'keyboard-practice': KeyboardPracticeLab,
  library: LibraryLab,
  look: Look,
  overlays: Overlays,
  'long-list': LongList,
  'page-skins': PageSkins,
  platform: PlatformLab,
  'player-chrome': PlayerChrome,
  playback: PlaybackLab,
  rows: Rows,
  skin: SkinLab,
  text: TextLab,
  'text-lines': TextLinesLab,
  tokenizer: TokenizerLab,
  'ui-lang': UiLangLab,
}

export function DevPage() {
  const { page = '' } = usePageParams<{ page: string }>()
  const Page = PAGES[page]
  return Page ? <Page /> : <Text>No such page: {page}</Text>
}
