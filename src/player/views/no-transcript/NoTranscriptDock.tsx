import { ControlKey } from '../../chrome/dock/ControlKey'
import { PlayButton } from '../../chrome/dock/PlayButton'
import { PlayerDock } from '../../chrome/dock/PlayerDock'
import { EpisodeThumbnail } from '../../EpisodeThumbnail'
import { speedText } from '../../model/format'
import { IconPill } from '../../parts/pills'
import type { PlayerProps } from '../../types'
import { noTranscript } from './actions'
import { clockOf, markAt } from './place'
import { useMarks, usePlace } from './use-place'

const SKIP_MS = 15_000

/** Plays an item that has no lines to step through. */
export function NoTranscriptDock({ view, ui, act, tap }: PlayerProps) {
  const { playing, speed } = view.playback
  const place = usePlace(view)
  const { positionMs, durationMs } = place
  const { label, ...clock } = clockOf(place)
  const mark = markAt(useMarks(view), positionMs)
  const skip = (byMs: number) => () => noTranscript.skip(view, place, byMs)
  return (
    <PlayerDock
      edge={
        <EpisodeThumbnail
          line
          bars={[]}
          {...clock}
          accessibilityLabel={label}
          seek={
            durationMs
              ? { durationMs, positionMs, cues: [], onSeek: ms => skip(ms - positionMs)() }
              : undefined
          }
        />
      }
      keys={
        <>
          <ControlKey icon="sentenceStop" disabled tap={{ labelOverride: '自动暂停，要有文稿' }} />
          <ControlKey icon="skipBack15" tap={tap('back15', skip(-SKIP_MS))} />
          <PlayButton playing={playing} tap={tap('play', () => noTranscript.togglePlay(view))} />
          <ControlKey icon="skipForward15" tap={tap('forward15', skip(SKIP_MS))} />
          <ControlKey
            icon={mark ? 'saved' : 'unsaved'}
            label={mark ? '已收藏' : '收藏'}
            saved={mark !== undefined}
            tap={tap('save', () => noTranscript.toggleMark(view, positionMs, mark))}
          />
        </>
      }
      pills={[
        <>
          <IconPill icon="repeat" label="复读，要有文稿" {...MISSING} />
          <IconPill
            label={`语速 ${speedText(speed)}`}
            value={speedText(speed)}
            on={ui.overlay === 'speed'}
            tap={tap('speed', act.toggleSpeed)}
          />
          <IconPill icon="keyboard" label="练习，要有文稿" {...MISSING} />
          <IconPill icon="headphones" label="听写，要有文稿" {...MISSING} />
          <IconPill icon="flow" label="学习流，要有文稿" {...MISSING} />
        </>,
      ]}
    />
  )
}

const MISSING = { on: false, dim: true, tap: { disabled: true } }
