import type { ControlTapProps } from '@/nav/tap'
import { ControlKey, SaveKey } from '../chrome/dock/ControlKey'
import { PlayButton } from '../chrome/dock/PlayButton'
import { PlayerDock } from '../chrome/dock/PlayerDock'
import type { PlaybackView, PlayerProps } from '../types'
import { ringOf } from '../views/repeat-ring'
import { saveKeyLabel } from './model'

type Props = Pick<PlaybackView, 'playing' | 'repeat' | 'saved'> & {
  /** The current line's number, as shown. */
  no: string
  taps: Record<'replay' | 'prev' | 'play' | 'next' | 'save', ControlTapProps>
}

export const TranscriptDock = ({ playing, repeat, saved, no, taps }: Props) => (
  <PlayerDock
    keys={
      <>
        <ControlKey icon="replay" tap={taps.replay} />
        <ControlKey icon="prev" tap={taps.prev} />
        <PlayButton playing={playing} ring={ringOf(repeat)} tap={taps.play} />
        <ControlKey icon="next" tap={taps.next} />
        <SaveKey
          saved={saved}
          label={saved ? no : undefined}
          tap={{ ...taps.save, labelOverride: saveKeyLabel(saved, Number(no)) }}
        />
      </>
    }
  />
)

export const TranscriptViewDock = ({ view, act, tap }: PlayerProps) => (
  <TranscriptDock
    {...view.playback}
    no={view.cueNo}
    taps={{
      replay: tap('replay', act.replay),
      prev: tap('prev', act.prev),
      play: tap('play', act.togglePlay),
      next: tap('next', act.next),
      save: tap('save', act.toggleSave),
    }}
  />
)
