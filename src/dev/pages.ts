import type { ComponentType } from 'react'
import { articleCheck } from './checks/articles'
import type { Check } from './checks/check'
import { databaseCheck } from './checks/database'
import { lineCheck } from './checks/lines'
import { networkCheck } from './checks/network'
import { playbackCheck } from './checks/playback'
import { savePictureCheck } from './checks/save-picture'
import { tokenizerCheck } from './checks/tokenizer'
import { Calibration } from './galleries/Calibration'
import { Controls } from './galleries/Controls'
import { DesignTokens } from './galleries/DesignTokens'
import { Frames } from './galleries/Frames'
import { Gallery } from './galleries/Gallery'
import { IconsAndArt } from './galleries/IconsAndArt'
import { LongList } from './galleries/LongList'
import { Overlays } from './galleries/Overlays'
import { PageSkins } from './galleries/PageSkins'
import { PlayerChrome } from './galleries/PlayerChrome'
import { Rows } from './galleries/Rows'
import { SkinLab } from './galleries/SkinLab'
import { StillSamples } from './galleries/StillSamples'
import type { InApp } from './in-app'
import { FeedsLab } from './labs/FeedsLab'
import { KeyboardPracticeLab } from './labs/keyboard-practice/KeyboardPracticeLab'
import { LibraryLab } from './labs/LibraryLab'
import { PlatformLab } from './labs/PlatformLab'
import { PlaybackLab } from './labs/PlaybackLab'
import { TextLab } from './labs/TextLab'
import { TextLinesLab } from './labs/TextLinesLab'
import { TokenizerLab } from './labs/TokenizerLab'
import { UiLangLab } from './labs/UiLangLab'
import { ScreenList } from './ScreenList'

// Developer pages by their path below /dev/.

/** Checks to run on the device itself, for what browser tests can't cover. */
export const CHECKS: Readonly<Record<string, Check>> = {
  db: databaseCheck,
  core: lineCheck,
  e1: tokenizerCheck,
  e3: articleCheck,
  k4: playbackCheck,
  net: networkCheck,
  'save-test': savePictureCheck,
} satisfies { [Page in InApp]?: Check }

type Pages = Readonly<Record<string, ComponentType>>

/** Galleries of the app's components, to look at. */
export const GALLERIES: Pages = {
  screens: ScreenList,
  calib: Calibration,
  gallery: Gallery,
  look: DesignTokens,
  'icons-and-art': IconsAndArt,
  skin: SkinLab,
  'page-skins': PageSkins,
  frames: Frames,
  controls: Controls,
  rows: Rows,
  overlays: Overlays,
  'player-chrome': PlayerChrome,
  'long-list': LongList,
}

/** Pages that expose the app's engines to browser tests. */
export const LABS: Pages = {
  feeds: FeedsLab,
  'keyboard-practice': KeyboardPracticeLab,
  library: LibraryLab,
  platform: PlatformLab,
  playback: PlaybackLab,
  text: TextLab,
  'text-lines': TextLinesLab,
  tokenizer: TokenizerLab,
  'ui-lang': UiLangLab,
}

/** Pages without a link, opened by URL only. */
export const STILLS: Pages = { 'sample-h22': StillSamples }
