import { useEffect, useMemo, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { ItemKey } from '@/core/db/keys'
import { useItem } from '@/core/db/live-queries'
import { localMediaUri } from '@/core/files/media-file'
import { logReason } from '@/core/net/net-error'
import { asIs } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { VideoFile } from '@/platform/video-file'
import type { VideoFileHandle } from '@/platform/video-file/types'
import { externalBackend } from '@/playback/core/external-backend'
import { PLAY_ERROR_TEXT } from '@/playback/core/playback-store'
import { registerFullscreen } from '../../fullscreen'
import { useVideoBackend } from './use-video-backend'
import { VideoSlot } from './VideoSlot'

type Props = { itemKey: ItemKey; title: string; height: number }

/** Plays one of the user's own video files. */
export function LocalVideo({ itemKey, title, height }: Props) {
  const item = useItem(itemKey)
  const file = useMemo(() => localMediaUri(item), [item])
  const [video, setVideo] = useState<VideoFileHandle | null>(null)
  useVideoBackend(itemKey, video)
  useEffect(() => {
    if (!video) return
    return registerFullscreen(itemKey, () => {
      video.fillScreen().catch(error => console.warn('[Tavolin] 没进全屏：', logReason(error)))
    })
  }, [itemKey, video])
  return (
    <VideoSlot height={height} label={`本地视频：${asIs(title)}`}>
      {file ? (
        <VideoFile
          ref={setVideo}
          file={file}
          onStatus={status => externalBackend.report(itemKey, status)}
        />
      ) : (
        <View style={styles.gone}>
          <TaText style={{ ...typo.caption13, color: 'media.text70' }}>
            {PLAY_ERROR_TEXT.gone}
          </TaText>
        </View>
      )}
    </VideoSlot>
  )
}

const styles = StyleSheet.create({
  gone: { flex: 1, alignItems: 'center', justifyContent: 'center' },
})
