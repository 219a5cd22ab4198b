import { StyleSheet, View } from 'react-native'
import { layout } from '@/design/tokens'
import type { PlayerView } from '../../types'
import type { ItemVideo } from './item-video'
import { LocalVideo } from './LocalVideo'
import { YoutubeVideo } from './YoutubeVideo'

type Props = {
  view: PlayerView
  video: ItemVideo
  /** Height of the picture; 0 if the page has no space for it. */
  height: number
}

/**
 * Plays the video in an overlay above its empty slot in the page. It stays mounted whatever the
 * page shows, because a remounted video starts over.
 */
export function VideoPlayer({ view: { item, header }, video, height }: Props) {
  const props = { itemKey: item.key, title: header.episode, height }
  const isPictureHidden = height === 0
  return (
    <View aria-hidden={isPictureHidden} style={[styles.over, isPictureHidden && styles.unseen]}>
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
