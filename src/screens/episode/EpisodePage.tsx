import { useState } from 'react'
import { useScene } from '@/core/state/frozen'
import type { ScreenCode } from '@/nav/codes'
import { MoreMenu } from '@/ui/kit/overlays/more-menu'
import { CodeGate } from '@/ui/pages/code-gate'
import { EpisodeContent } from './EpisodeContent'
import { episodeMore } from './live-view'
import { useEpisodeControls } from './page-controls'
import type { EpisodeView } from './types'

/** Only developers see the designed page. */
const { DemoEpisodePage }: Partial<typeof import('./demo/DemoEpisodePage')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoEpisodePage') : {}

type Props = {
  view: EpisodeView
  /** What the page was opened for. */
  requested: ScreenCode | null
}

export function EpisodePage({ view, requested }: Props) {
  const [isMenuOpen, setIsMenuOpen] = useState(false)
  const controls = useEpisodeControls(view, () => setIsMenuOpen(true))
  const Content = (useScene() && DemoEpisodePage) || EpisodeContent
  return (
    <CodeGate code="H48" requested={requested}>
      <Content view={view} controls={controls} />
      {isMenuOpen && <MoreMenu items={episodeMore(view)} onClose={() => setIsMenuOpen(false)} />}
    </CodeGate>
  )
}
