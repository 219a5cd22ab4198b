import { ControlKey, SaveKey } from '../chrome/dock/ControlKey'
import { PlayButton } from '../chrome/dock/PlayButton'
import type { PlayerProps } from '../types'
import { ringOf } from './repeat-ring'

/** The buttons that every listen dock has: previous, play, next and save. */
export function TransportKeys({ view, ui, act, tap }: PlayerProps) {
  const { playing, repeat, saved } = view.playback
  const ring = ringOf(repeat)
  const isQueue = ui.mode === 'queue'
  return (
    <>
      <ControlKey icon="prev" label={isQueue ? '上一条' : undefined} tap={tap('prev', act.prev)} />
      <PlayButton
        playing={playing}
        pass={ring?.current}
        ring={ring}
        tap={tap('play', act.togglePlay)}
      />
      <ControlKey icon="next" label={isQueue ? '下一条' : undefined} tap={tap('next', act.next)} />
      <SaveKey saved={saved} tap={tap('save', act.toggleSave)} />
    </>
  )
}

/**
 * Opens or closes the menu of study modes. For the demo's local video, the registry decides what
 * the button does.
 */
export const modesTap = ({ view, ui, act, tap }: PlayerProps) =>
  view.kind === 'local-video'
    ? tap('modes')
    : tap('modes', ui.overlay === 'modes' ? act.closeOverlay : act.openModes)
