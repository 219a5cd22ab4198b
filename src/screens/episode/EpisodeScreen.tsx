import { isDemoId } from '@/core/state/demo-ids'
import { useScene } from '@/core/state/frozen'
import type { ScreenCode } from '@/nav/codes'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { useDemoEpisodeView } from './demo/demo-episode'
import { EpisodePage } from './EpisodePage'
import { useLiveEpisodeView } from './live-view'
import { Missing } from './Missing'
import type { EpisodeView } from './types'

/** An episode with all that the user can do with it. */
export function EpisodeScreen() {
  const requested = useRequestedCode('episode')
  const { id = '' } = usePageParams<{ id: string }>()
  const isScene = useScene()
  const Episode = isScene || isDemoId(id) ? DemoEpisode : LiveEpisode
  return <Episode id={id} requested={requested} />
}

type Props = { id: string; requested: ScreenCode | null }

const DemoEpisode = ({ id, requested }: Props) => page(useDemoEpisodeView(id), requested)
const LiveEpisode = ({ id, requested }: Props) => page(useLiveEpisodeView(id), requested)

const page = (view: EpisodeView | null, requested: ScreenCode | null) =>
  view ? <EpisodePage view={view} requested={requested} /> : <Missing requested={requested} />
