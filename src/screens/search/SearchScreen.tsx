import { useState } from 'react'
import { useScene } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { CodeGate } from '@/ui/pages/code-gate'
import { SearchPage } from './SearchPage'
import { useSearchState } from './search-state'
import { subscribeShow, useLiveSearch } from './use-live-search'

/** Only developers see what the designed page finds. */
const { DemoFound }: Partial<typeof import('./demo/DemoFound')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoFound') : {}

/** One field for what the user has and for new shows. */
export function SearchScreen() {
  const requested = useRequestedCode('search')
  const isScene = useScene()
  return (
    <CodeGate code="H04" requested={requested}>
      <Screen
        code="H04"
        bottomInset={BOTTOM_ROOM}
        keyboardTaps="handled"
        chrome={!isScene && <BottomFade height={BOTTOM_ROOM} />}
      >
        {isScene && DemoFound ? <DemoFound /> : <Found />}
      </Screen>
    </CodeGate>
  )
}

function Found() {
  const [reloaded] = useState(() => keptOverReload<string>('search'))
  const query = useSearchState(state => state.query) ?? reloaded ?? ''
  useKeepOverReload('search', query)
  const { country } = usePageParams<{ country: string }>()
  return (
    <SearchPage
      query={query}
      {...useLiveSearch(query.trim(), country)}
      onSubscribe={subscribeShow}
    />
  )
}

const BOTTOM_ROOM = layout.navBottom + layout.navHeight + 26
