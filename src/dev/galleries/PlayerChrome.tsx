import { type ComponentType, type ReactNode, useState } from 'react'
import { useFrozenStore } from '@/core/state/frozen'
import { OverlayPageCode } from '@/nav/page-code'
import { StorageGate } from '@/shell/start/StorageGate'
import { Appearance } from './Appearance'
import { Deck } from './Deck'
import { Docks } from './Docks'
import { Headers } from './Headers'
import { LineRows } from './LineRows'
import { MiniPlayers } from './MiniPlayers'
import { Chips, GalleryPage } from './parts'

type PageProps = { chips: ReactNode }

const inPage = (Section: ComponentType) =>
  function Page({ chips }: PageProps) {
    return (
      <GalleryPage>
        {chips}
        <Section />
      </GalleryPage>
    )
  }

const PAGES: Record<string, ComponentType<PageProps>> = {
  docks: inPage(Docks),
  'mini players': MiniPlayers,
  headers: inPage(Headers),
  appearance: Appearance,
  lines: inPage(LineRows),
  deck: Deck,
}

/** Parts of the player and of the pages around it. */
export const PlayerChrome = () => (
  <StorageGate>
    <Pages />
  </StorageGate>
)

function Pages() {
  const [shown, setShown] = useState('docks')
  const { scene, setScene } = useFrozenStore()
  const Page = PAGES[shown]!
  return (
    <OverlayPageCode value="H21">
      <Page
        chips={
          <Chips
            names={[...Object.keys(PAGES), 'scene']}
            on={[shown, scene ? 'scene' : '']}
            onPress={name => (name === 'scene' ? setScene(!scene) : setShown(name))}
          />
        }
      />
    </OverlayPageCode>
  )
}
