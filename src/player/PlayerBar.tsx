import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { DemoBadge, useDemoShown } from '@/ui/kit/screen'
import { Shrink } from '@/ui/kit/shrink'
import { IconButton, TopBar, TranscriptToggle } from '@/ui/kit/top-bar'
import { useQueueSheet } from './queue-sheet'
import type { PlayerProps, PlayerView } from './types'

/** Over the line being played: the way out, what is played, and the way to its transcript. */
export function PlayerBar(player: PlayerProps) {
  const { view, scene, act, tap } = player
  const { kind, header } = view
  return (
    <TopBar
      left={
        <>
          <IconButton icon="chevronDown" tap={tap('collapse')} />
          {!scene && <QueueButton />}
        </>
      }
      title={{
        text: header.episode,
        sub: <ShowRow view={view} />,
        variant: 'player',
        ...(kind === 'local-video' && { tap: tap('subs', act.openSubs) }),
      }}
      right={
        <>
          {scene ? (
            <IconButton icon="options" tap={tap('appearance', act.openAppearance)} />
          ) : (
            <IconButton
              icon="more"
              size={22}
              tap={{ ...tap('appearance', act.openMore), labelOverride: '更多' }}
            />
          )}
          <TranscriptButton {...player} />
        </>
      }
    />
  )
}

export const QueueButton = () => (
  <IconButton
    icon="cues"
    tap={{ labelOverride: '播放列表', onPress: () => useQueueSheet.getState().set(true) }}
  />
)

function TranscriptButton({ view, deck, act, tap }: PlayerProps) {
  if (deck) {
    return (
      <IconButton
        icon="search"
        tap={{ labelOverride: '在文稿里搜索', onPress: act.findInTranscript }}
      />
    )
  }
  const canOpen = view.hasTranscript && view.kind !== 'local-video'
  return (
    <TranscriptToggle
      state={view.hasTranscript ? 'off' : 'disabled'}
      tap={tap('transcript', canOpen ? act.openTranscript : undefined)}
    />
  )
}

function ShowRow({ view: { kind, header, demo } }: { view: PlayerView }) {
  const isLocalVideo = kind === 'local-video'
  return (
    <View style={[styles.show, { gap: isLocalVideo ? 4 : 6 }]}>
      <Shrink>
        <TaText
          raw
          wrap={isLocalVideo ? 'nowrap' : 'ellipsis'}
          style={{
            family: isLocalVideo ? 'cn' : 'jp',
            size: 12,
            weight: 400,
            lineHeight: 1.3,
            color: 'text2',
          }}
        >
          {header.show}
        </TaText>
      </Shrink>
      {isLocalVideo && <Icon name="chevronDown" size={10} color="text2" />}
      {useDemoShown(demo) && <DemoBadge />}
    </View>
  )
}

const styles = StyleSheet.create({
  show: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
})
