import { useVideoPlayer, type VideoPlayer, VideoView } from 'expo-video'
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react'
import { StyleSheet } from 'react-native'
import type { VideoFileProps } from './types'

const REPORT_EVERY_SEC = 0.25
/** This close to the end counts as the end, because the player stops before it reports that. */
const END_SEC = 0.25

export function VideoFile({ ref, file, onStatus }: VideoFileProps) {
  const view = useRef<VideoView>(null)
  const player = useVideoPlayer(file, player => {
    player.timeUpdateEventInterval = REPORT_EVERY_SEC
    // Off by default on Android, whatever expo-video's documentation says.
    player.preservesPitch = true
  })
  useStatus(player, onStatus)

  useImperativeHandle(
    ref,
    () => ({
      play: () => (isAtEnd(player) ? player.replay() : player.play()),
      pause: () => player.pause(),
      seekTo(ms) {
        player.currentTime = ms / 1000
      },
      setRate(factor) {
        player.playbackRate = factor
      },
      fillScreen: async () => view.current?.enterFullscreen(),
    }),
    [player],
  )

  return (
    <VideoView
      ref={view}
      player={player}
      nativeControls
      contentFit="contain"
      style={StyleSheet.absoluteFill}
    />
  )
}

const isAtEnd = ({ currentTime, duration }: VideoPlayer) =>
  duration > 0 && duration - currentTime < END_SEC

function useStatus(player: VideoPlayer, onStatus: VideoFileProps['onStatus']) {
  const report = useEffectEvent((playing: boolean) => {
    const { currentTime, duration, status } = player
    onStatus({
      positionMs: Math.round(currentTime * 1000),
      durationMs: duration > 0 ? Math.round(duration * 1000) : null,
      playing,
      ended: !playing && isAtEnd(player),
      failed: status === 'error',
    })
  })
  useEffect(() => {
    const listeners = [
      player.addListener('timeUpdate', () => report(player.playing)),
      player.addListener('playingChange', ({ isPlaying }) => report(isPlaying)),
      player.addListener('statusChange', () => report(player.playing)),
      // A player left playing at its end would start by itself after a seek.
      player.addListener('playToEnd', () => player.pause()),
    ]
    return () => {
      for (const listener of listeners) listener.remove()
    }
  }, [player])
}
