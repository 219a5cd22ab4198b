import { TAB_OF } from '@/nav/codes'
import { go } from '@/nav/navigate-ops'
import { MiniPlayer } from '@/player/chrome/frame/MiniPlayer'
import { slotTap, tabTaps, useBarCode, useMini } from '../tabs/bar-taps'
import { TabBar } from './TabBar'

/** The bar as it was designed. */
export function DemoBar() {
  const code = useBarCode()
  const mini = useMini(code)
  return (
    <>
      {/* Designed without a picture and a second line. */}
      {mini && <MiniPlayer {...mini} art={undefined} sub={undefined} progress={undefined} />}
      <TabBar
        active={code && TAB_OF[code]}
        taps={tabTaps(code)}
        searchTap={slotTap(code, 'tab.search', () => go('H04'))}
        searchActive={code === 'H04'}
      />
    </>
  )
}
