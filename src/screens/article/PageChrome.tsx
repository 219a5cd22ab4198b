import type { ComponentType } from 'react'
import { useFrozen } from '@/core/state/frozen'
import { DeckFade } from '@/player/chrome/deck/backdrop'
import { DeckSkin } from '@/ui/kit/deck-look'
import { Toast } from '@/ui/kit/overlays/toast'
import type { DockProps } from './Dock'
import { aboveDock, Overlays } from './Overlays'
import type { ArticlePage } from './use-article-page'

type Props = { page: ArticlePage; Dock: ComponentType<DockProps> }

/** What floats over the rows. */
export function PageChrome({ page, Dock }: Props) {
  const { row, ui, toast, closeToast, isScene } = page
  const isFrozen = useFrozen()
  const hasDock = row !== undefined && ui.overlay !== 'appearance'
  return (
    <>
      {hasDock && !isScene && <DeckFade />}
      {hasDock && <Dock page={page} row={row} />}
      {toast !== null && !isFrozen && (
        <Toast key={toast} text={toast} bottom={aboveDock(isScene)} onDone={closeToast} />
      )}
      {/* Sheets look the same wherever they are opened. */}
      <DeckSkin value={false}>
        <Overlays page={page} />
      </DeckSkin>
    </>
  )
}
