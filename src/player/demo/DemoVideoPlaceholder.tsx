import { StyleSheet, View } from 'react-native'
import { clockLabel } from '@/core/labels'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { sel, useDemo } from '@/scenes/demo'
import { TextButton } from '@/ui/kit/buttons'
import { ytSubsLabel } from '@/youtube/video'
import type { PlayerProps } from '../types'
import { DemoLocalVideoFrame } from './DemoLocalVideoFrame'
import { DemoVideoFrame } from './DemoVideoFrame'

/** The placeholder for a demo video's picture. */
export function DemoVideoPlaceholder(player: PlayerProps) {
  const { view, tap } = player
  if (view.kind === 'video') return <SiteVideo {...player} />
  if (view.kind !== 'local-video') return null
  return (
    <View style={styles.own}>
      <DemoLocalVideoFrame accessibilityLabel={view.header.show} landscapeTap={tap('landscape')} />
    </View>
  )
}

function SiteVideo({ view, tap }: PlayerProps) {
  const { item, cue, cues, cueTotal, durationMs, playback } = view
  const subs = useDemo(world => world.videoOutcome[item.key]?.subs) ?? 'manual'
  const points = new Set(
    cues.flatMap(({ analysis }) => analysis.hits.map(({ ruleId, text }) => `${ruleId} ${text}`)),
  )
  const playedMs = cue?.begin ?? 0
  return (
    <>
      <DemoVideoFrame
        accessibilityLabel="YouTube 官方播放器"
        poster={sel.item(item.key)?.thumb}
        state={playback.playing ? 'playing' : 'paused'}
        title={item.title}
        time={joinSlash(playedMs, durationMs)}
        progress={durationMs ? playedMs / durationMs : 0}
      />
      <View style={styles.lines}>
        <TaText wrap="ellipsis" style={{ ...typo.caption, color: 'text2' }}>
          {`${ytSubsLabel(subs)} · ${cueTotal} 句`}
        </TaText>
        <TextButton
          label={`口语点 ${points.size}`}
          iconAfter="chev"
          size={13}
          tap={{ ...tap('points'), params: { id: item.key } }}
        />
      </View>
    </>
  )
}

const joinSlash = (...times: (number | null)[]) =>
  times.flatMap(ms => (ms === null ? [] : clockLabel(ms / 1000))).join(' / ')

const styles = StyleSheet.create({
  own: { marginBottom: 6 },
  lines: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 7,
    marginHorizontal: 16,
  },
})
