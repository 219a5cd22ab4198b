import { useEffect, useState } from 'react'
import { useSettings } from '@/core/settings/settings'
import { schedule } from '@/core/state/frozen'
import type { PlayerProps } from '../../types'
import { LandscapeSubtitle } from './LandscapeSubtitle'
import { useLandscapeState } from './landscape-state'
import { LandscapeTypewriter } from './typewriter/LandscapeTypewriter'
import { TYPEWRITER_ON } from './typewriter/switch'

/** The large subtitles that replace the player when the phone is held sideways. */
export function Landscape(player: PlayerProps) {
  const { hasLine, isShown, close } = useLandscapeState(player)
  const isTypewriter = useSettings(({ s }) => s.landscapeTypewriter) && TYPEWRITER_ON
  const isWarm = useWarm(isTypewriter)
  if (!isTypewriter) return isShown && <LandscapeSubtitle {...player} onClose={close} />
  if (!hasLine || !(isShown || isWarm)) return null
  return <LandscapeTypewriter {...player} isVisible={isShown} onClose={close} />
}

const WARM_UP_MS = 800

/** Preloads the typewriter: it loads slowly, and has to be there as soon as the phone is turned. */
function useWarm(isWanted: boolean): boolean {
  const [isWarm, setIsWarm] = useState(false)
  useEffect(() => {
    if (isWanted) return schedule(() => setIsWarm(true), WARM_UP_MS)
  }, [isWanted])
  return isWarm
}
