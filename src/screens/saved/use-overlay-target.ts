import { useEffect } from 'react'
import { useScene } from '@/core/state/frozen'

type Rows<Row> = {
  rows: readonly Row[]
  /** The key of the row that the user has chosen. */
  picked: string | null
  /** What the designed screens open with. */
  designed: Row | undefined
  isOpen: boolean
  onClose: () => void
}

/**
 * The row that the menu or the question on screen is about. The list can change below them: they
 * never go on to another row, and close when theirs is gone.
 */
export function useOverlayTarget<Row extends { key: string }>(overlay: Rows<Row>): Row | undefined {
  const { rows, picked, designed, isOpen, onClose } = overlay
  const isScene = useScene()
  const target = rows.find(({ key }) => key === picked) ?? (isScene ? designed : undefined)
  const isGone = isOpen && target === undefined
  useEffect(() => {
    if (isGone) onClose()
  }, [isGone, onClose])
  return target
}
