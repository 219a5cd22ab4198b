import { useState } from 'react'
import { noteOpened } from '@/core/db/accessors/items'
import { db } from '@/core/db/open'
import { asIs } from '@/core/ui-lang/ui-lang'
import { follow } from '@/nav/follow-control'
import { back, go, toFirstPage } from '@/nav/navigate-ops'
import type { ControlTapProps } from '@/nav/tap'
import { playOrToggle } from '@/playback/queue/play-queue'
import { useRowPlay } from '@/playback/queue/queue-view'
import { controlOf } from '@/registry'
import { useDescription } from '@/translate/description'
import { askLinesTab } from '../saved/saved-state'
import type { EpisodeSavedLine, EpisodeView } from './types'

export type EpisodeControls = ReturnType<typeof useEpisodeControls>

/** What the controls of an episode's page do, in either look. */
export function useEpisodeControls(view: EpisodeView, openMenu: () => void) {
  const { key: id, sourceKey, show, demo, about } = view
  const play = usePlay(view)
  const [isZhWanted, wantZh] = useState(false)
  const toShow = () => follow('H48', 'back', { id: sourceKey })
  const taps = {
    back: { labelOverride: '返回', onPress: back },
    more: { k: 'more', drawn: !demo, onPress: openMenu },
    cover: { labelOverride: show ? asIs(show) : undefined, onPress: toShow },
    show: { k: 'back', params: { id: sourceKey } },
    about: { labelOverride: about && `${asIs(about.name)}，看全部单集`, onPress: toShow },
    points: { k: 'points', params: { id } },
    transcript: { k: 'transcript', params: { id } },
    savedBook: { k: 'savedBook', onPress: demo ? undefined : openSavedLines },
  } satisfies Record<string, ControlTapProps>
  return {
    ...taps,
    play,
    description: useDescription(view, isZhWanted, wantZh),
    line: (line: EpisodeSavedLine) => lineTap(line, view),
  }
}

function openSavedLines(): void {
  askLinesTab()
  toFirstPage('H42')
}

/** Plays on the page, or in the player with the lines to study. */
function usePlay({ key: id, demo, play: { label, target } }: EpisodeView) {
  const state = useRowPlay(id)
  const isPlaying = !demo && state === 'playing'

  function toggle(): void {
    if (state === null) noteOpened(db, id)
    playOrToggle(id)
  }
  function study(): void {
    if (!demo && state === null) toggle()
    go(target, { id })
  }

  const designed: ControlTapProps = target === 'H21' ? { k: 'play' } : { ot: 0 }
  const tap: ControlTapProps = demo
    ? { ...designed, params: { id } }
    : { k: 'play', onPress: toggle }
  return {
    icon: isPlaying ? 'pause' : 'play',
    // What follows the first word goes on counting.
    label: isPlaying ? label.replace(/^.*?(?= · |$)/, '暂停') : label,
    tap,
    study: { labelOverride: '字幕学习', onPress: study },
  } as const
}

function lineTap({ no, at, ref, label }: EpisodeSavedLine, { key: id, demo }: EpisodeView) {
  const params = { id, at, ...(!demo && { ref }) }
  const k = demo ? controlOf('H48', `line.${no}`)?.name : undefined
  const tap: ControlTapProps = k ? { k, params } : { onPress: () => go('H22', params) }
  return { ...tap, label }
}
