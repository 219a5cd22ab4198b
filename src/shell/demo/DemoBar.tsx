import { TAB_OF } from '@/nav/codes'
import { go } from '@/nav/navigate-ops'
import { MiniPlayer } from '@/player/chrome/frame/MiniPlayer'
import { barButtonTap, tabTaps, useBarScreenCode, useMini } from '../tabs/bar-taps'
import { TabBar } from './TabBar'

/** The tab bar as in the designs. */
export function DemoBar() {
  const code = useBarScreenCode()
  const mini = useMini(code)
  return (
    <>
      {/* The design has neither a picture nor a second line here. */}
      {mini && <MiniPlayer {...mini} art={undefined} sub={undefined} progress={undefined} />}
      <TabBar
        active={code && TAB_OF[code]}
        taps={tabTaps(code)}
        searchTap={barButtonTap(code, 'tab.search', () => go('H04'))}
        searchActive={code === 'H04'}
      />
    </>
  )
}
