import { StyleSheet, View } from 'react-native'
import { layout } from '@/design/tokens'
import type { PlayerView } from '../../types'
import type { ItemVideo } from './item-video'
import { LocalVideo } from './LocalVideo'
import { YoutubeVideo } from './YoutubeVideo'

type Props = {
  view: PlayerView
  video: ItemVideo
  /** Of the picture; 0 where the page has no room for it. */
  height: number
}

/**
 * Plays the video over the room that the page leaves for it. There it stays, whatever the page
 * shows below: a video that is taken out and put back begins anew.
 */
export function VideoPlayer({ view: { item, header }, video, height }: Props) {
  const props = { itemKey: item.key, title: header.episode, height }
  const isOnlyHeard = height === 0
  return (
    <View aria-hidden={isOnlyHeard} style={[styles.over, isOnlyHeard && styles.unseen]}>
      {video.kind === 'own' ? (
        <LocalVideo {...props} key={item.key} />
      ) : (
        <YoutubeVideo {...props} key={item.key} videoId={video.videoId} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  over: { position: 'absolute', top: layout.topBar, left: 0, right: 0 },
  unseen: { opacity: 0, pointerEvents: 'none' },
})
