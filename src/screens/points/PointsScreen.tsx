import { isDemoId } from '@/core/state/demo-ids'
import { usePageParams } from '@/nav/page-params'
import { DemoPoints } from './demo/DemoPoints'
import { setLiveKnown, useLivePointsView } from './live-points'
import { Missing } from './Missing'
import { PointsPage } from './PointsPage'
import { useOpenedPoints } from './use-opened-points'

/** The speech points of an item: everything that differs from the standard language. */
export function PointsScreen() {
  const { id = '' } = usePageParams<{ id: string }>()
  return isDemoId(id) ? <DemoPoints /> : <LivePoints />
}

function LivePoints() {
  const { id, kind, page } = useOpenedPoints()
  const view = useLivePointsView(id, kind, page.choice)
  if (!view) return <Missing requested={page.requested} />
  return <PointsPage view={view} setKnown={setLiveKnown} {...page} />
}
