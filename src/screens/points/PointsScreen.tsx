import { useState } from 'react'
import { isDemoId } from '@/core/state/demo-ids'
import { useScene } from '@/core/state/frozen'
import type { ScreenCode } from '@/nav/codes'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { useDemo } from '@/scenes/demo'
import { IconButton, TopBar } from '@/ui/kit/top-bar'
import { Gone, MissingPage } from '@/ui/pages/missing'
import { demoPointsView, setDemoKnown } from './demo/demo-points'
import { setLiveKnown, useLivePointsView } from './live-points'
import { PointsPage } from './PointsPage'
import { isPointsCat, type PointsChoice } from './points-view'

/** All that an item says otherwise than the standard language does. */
export function PointsScreen() {
  const { id = '', kind, scope, cat } = usePageParams<Record<string, string>>()
  const requested = useRequestedCode('points')
  const isScene = useScene()
  const [choice, setChoice] = useState<PointsChoice>(() => ({
    scope: scope === 'all' || requested === 'H09d' ? 'all' : null,
    cat: isPointsCat(cat) ? cat : 'all',
    expanded: [],
  }))
  const choose = (change: Partial<PointsChoice>) => setChoice(last => ({ ...last, ...change }))
  const Points = isScene || isDemoId(id) ? DemoPoints : LivePoints
  return <Points id={id} asked={kind} requested={requested} choice={choice} choose={choose} />
}

type Props = {
  id: string
  asked: string | undefined
  requested: ScreenCode | null
  choice: PointsChoice
  choose: (change: Partial<PointsChoice>) => void
}

function DemoPoints({ id, asked, ...page }: Props) {
  const view = demoPointsView(useDemo(), id, asked, page.choice)
  if (!view) return <Missing requested={page.requested} />
  return <PointsPage view={view} setKnown={setDemoKnown} {...page} />
}

function LivePoints({ id, asked, ...page }: Props) {
  const view = useLivePointsView(id, asked, page.choice)
  if (!view) return <Missing requested={page.requested} />
  return <PointsPage view={view} setKnown={setLiveKnown} {...page} />
}

function Missing({ requested }: Pick<Props, 'requested'>) {
  const bar = <TopBar left={<IconButton icon="back" tap={{ k: 'back' }} />} />
  return (
    <MissingPage code={requested ?? 'H09'} requested={requested} bar={bar}>
      <Gone what="episode" />
    </MissingPage>
  )
}
