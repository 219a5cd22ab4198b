import { isDemoId } from '@/core/state/demo-ids'
import type { ScreenCode } from '@/nav/codes'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { ExampleEpisode } from './demo/ExampleEpisode'
import { EpisodePage } from './EpisodePage'
import { useLiveEpisodeView } from './live-view'
import { Missing } from './Missing'

/** An episode's page. */
export function EpisodeScreen() {
  const requested = useRequestedCode('episode')
  const { id = '' } = usePageParams<{ id: string }>()
  const Episode = isDemoId(id) ? ExampleEpisode : LiveEpisode
  return <Episode id={id} requested={requested} />
}

type Props = { id: string; requested: ScreenCode | null }

function LiveEpisode({ id, requested }: Props) {
  const view = useLiveEpisodeView(id)
  if (!view) return <Missing requested={requested} />
  return <EpisodePage view={view} requested={requested} />
}
