import type { ReactNode } from 'react'
import { ControlKey } from '../chrome/dock/ControlKey'
import { PlayButton } from '../chrome/dock/PlayButton'
import { PlayerDock } from '../chrome/dock/PlayerDock'
import { speedText } from '../model/format'
import { IconPill, RepeatIconPill, RepeatPill, TogglePill } from '../parts/pills'
import type { StudyKind } from '../player-ui'
import type { PlayerProps } from '../types'
import { ringOf } from './repeat-ring'
import { FlowPill } from './StudyModes'

type Props = PlayerProps & {
  /** Stands above the keys. */
  edge?: ReactNode
}

/** Plays the current line in every way that the user may want to hear it. */
export const ListenDock = (props: Props) =>
  props.scene ? <SceneListenDock {...props} /> : <LiveListenDock {...props} />

function LiveListenDock({ edge, ...player }: Props) {
  const { view, ui, act, tap, modes } = player
  const { repeat, speed, autoPause } = view.playback
  const isLocalVideo = view.kind === 'local-video'
  const study = (kind: StudyKind) => ({
    on: false,
    tap: isLocalVideo ? {} : { onPress: () => act.chooseStudy(kind) },
  })
  return (
    <PlayerDock
      edge={edge}
      keys={
        <>
          <ControlKey
            icon="sentenceStop"
            saved={autoPause}
            tap={{ ...tap('autoPause', act.toggleAutoPause), labelOverride: '自动暂停' }}
          />
          <TransportKeys {...player} />
        </>
      }
      pills={[
        <>
          <RepeatIconPill
            on={repeat.on}
            count={repeat.count}
            open={ui.overlay === 'picker'}
            toggleTap={tap('repeat', act.toggleRepeat)}
            countTap={tap('repeat.count', act.togglePicker)}
          />
          <IconPill
            label={`语速 ${speedText(speed)}`}
            value={speedText(speed)}
            on={ui.overlay === 'speed'}
            tap={tap('speed', act.toggleSpeed)}
          />
          <IconPill icon="keyboard" label="练习" {...study('practice')} />
          <IconPill icon="headphones" label="听写" {...study('dictation')} />
          <IconPill icon="shadow" label="跟读" {...study('shadow')} />
          <IconPill
            icon="flow"
            label={modes.flow.on ? `学习流 ${modes.flow.badge}` : '学习流'}
            on={modes.flow.on || ui.overlay === 'modes'}
            tap={modesTap(player)}
          />
        </>,
      ]}
    />
  )
}

/** The same with the controls of the designed screens. */
function SceneListenDock({ edge: _, ...player }: Props) {
  const { view, ui, act, tap, modes } = player
  const { repeat, speed, autoPause } = view.playback
  return (
    <PlayerDock
      keys={
        <>
          <ControlKey icon="replay" tap={tap('replay', act.replay)} />
          <TransportKeys {...player} />
        </>
      }
      pills={[
        <>
          <TogglePill
            icon="autoPause"
            label="自动暂停"
            on={autoPause}
            tap={tap('autoPause', act.toggleAutoPause)}
          />
          <RepeatPill
            on={repeat.on}
            count={repeat.count}
            open={ui.overlay === 'picker'}
            toggleTap={tap('repeat', act.toggleRepeat)}
            countTap={tap('repeat.count', act.togglePicker)}
          />
          <TogglePill
            mono
            label={speedText(speed)}
            on={ui.overlay === 'speed'}
            tap={tap('speed', act.toggleSpeed)}
          />
          <TogglePill
            icon="maskSecondary"
            label="遮中文"
            on={ui.masked}
            tap={tap('mask', act.toggleMask)}
          />
        </>,
        modes.flow.on ? (
          <FlowPill key="flow" badge={modes.flow.badge} tap={modesTap(player)} />
        ) : (
          <TogglePill
            key="modes"
            icon="flow"
            label="学习模式"
            on={ui.overlay === 'modes'}
            tap={modesTap(player)}
          />
        ),
      ]}
    />
  )
}

function TransportKeys({ view, ui, act, tap }: PlayerProps) {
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
      <ControlKey
        icon={saved ? 'saved' : 'unsaved'}
        label={saved ? '已收藏' : '收藏'}
        saved={saved}
        tap={tap('save', act.toggleSave)}
      />
    </>
  )
}

/** What the user's own video can't be studied by is left to the design. */
const modesTap = ({ view, ui, act, tap }: PlayerProps) =>
  view.kind === 'local-video'
    ? tap('modes')
    : tap('modes', ui.overlay === 'modes' ? act.closeOverlay : act.openModes)
