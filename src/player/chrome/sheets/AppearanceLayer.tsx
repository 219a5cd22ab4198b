import type { StudyCue } from '@/analysis/item-study'
import { CHOICES, useSettings } from '@/core/settings/settings'
import { ITEM } from '@/core/state/demo-ids'
import { FIXTURES } from '@/scenes/fixtures'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { isSpaceBlock } from '@/ui/transcript/caption-layout'
import type { RubyToken } from '@/ui/transcript/tokens'
import { usePlayerUi } from '../../player-ui'
import { ZH_HELP_TIP } from '../../texts'
import type { PlayerView } from '../../types'
import { AppearanceCard } from './AppearanceCard'
import { closeSheet } from './close-sheet'

const { zhMode: ZH_MODES, playerTheme: THEMES } = CHOICES
const MASKED = ZH_MODES.indexOf('masked')

/** How the player looks, over a sample of its line. */
export function AppearanceLayer({ view }: { view: PlayerView }) {
  const { s, set } = useSettings()
  const isMasked = usePlayerUi(ui => ui.masked)
  return (
    <BottomSheet
      contentStyle={{ minHeight: 450 }}
      below={16}
      accessibilityLabel="外观"
      scrimTap={{ k: 'appearance.scrim', onPress: closeSheet }}
    >
      <AppearanceCard
        preview={previewOf(view.cue)}
        jpStep={{ value: s.jpStep, onChange: jpStep => set({ jpStep }) }}
        brightness={{
          value: s.kanjiBrightness,
          onChange: kanjiBrightness => set({ kanjiBrightness }),
        }}
        zhMode={{
          value: isMasked ? MASKED : ZH_MODES.indexOf(s.zhMode),
          helpTip: ZH_HELP_TIP,
          onChange(mode) {
            set({ zhMode: ZH_MODES[mode] })
            if (mode !== MASKED) usePlayerUi.getState().set({ masked: false, revealZh: false })
          },
        }}
        theme={{
          value: THEMES.indexOf(s.playerTheme),
          onChange: theme => set({ playerTheme: THEMES[theme] }),
        }}
        onClose={closeSheet}
      />
    </BottomSheet>
  )
}

const SAMPLE = FIXTURES.studies
  .find(({ itemKey }) => itemKey === ITEM.ep128)
  ?.cues.find(({ index }) => index === 86)

/** Two words of the line, best such as show both of their forms. */
export function previewOf(cue: StudyCue | null | undefined): RubyToken[] {
  const words = cue?.analysis.blocks.filter(({ kind }) => kind !== 'punct') ?? []
  if (words.length === 0) return cue === SAMPLE ? [] : previewOf(SAMPLE)
  const written = words.filter(({ bottom }) => bottom !== null)
  const [first, ...others] = (written.length >= 2 ? written : words).slice(0, 2)
  const blank = cue?.analysis.blocks.find(({ top }) => isSpaceBlock(top))
  return [first!, ...(blank ? [blank] : []), ...others].map(({ top, bottom }, i) => ({
    runs: [{ kind: 'text', text: top }],
    ...(bottom !== null && { kanji: bottom }),
    state: i === 0 ? 'read' : 'current',
  }))
}
