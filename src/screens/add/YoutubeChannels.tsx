import { StyleSheet } from 'react-native'
import type { StudyLang } from '@/core/lang/packs'
import { asIs } from '@/core/ui-lang/ui-lang'
import { charOf } from '@/design/art/item-art'
import { youtubeChannelsOf } from '@/feeds/recs/featured'
import { fetchRecs, useRecsStore } from '@/feeds/recs/use-recs'
import { HScroll } from '@/ui/kit/h-scroll'
import { SectionHeader } from '@/ui/kit/panel'
import { StatusNote } from '@/ui/kit/status-note'
import { CoverTile } from './CoverTile'

type Props = {
  studied: StudyLang
  /** Receives the URL of the channel's feed. */
  onPick: (url: string) => void
}

/** Suggests channels in the language that the user studies. */
export function YoutubeChannels({ studied, onPick }: Props) {
  const channels = youtubeChannelsOf(studied)
  // The home page loads the channels; this section only reads its result.
  const hasFailed = useRecsStore(({ failedKinds }) => failedKinds[studied]?.includes('youtube'))
  const isLoading = useRecsStore(({ loading }) => loading.includes(studied))
  if (channels.length === 0) return null
  return (
    <>
      <SectionHeader title="YouTube" style={styles.title} />
      {hasFailed && !isLoading && (
        <StatusNote text="连不上，检查网络后重试" onRetry={() => void fetchRecs(studied, true)} />
      )}
      {!hasFailed && (
        <HScroll contentStyle={styles.tiles}>
          {channels.map(({ url, title, image }) => (
            <CoverTile
              key={url}
              art={image ? { uri: image } : charOf({ title, kind: 'youtube' })}
              size={104}
              title={title}
              tap={{ labelOverride: asIs(title), onPress: () => onPick(url) }}
            />
          ))}
        </HScroll>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  title: { marginTop: 24, marginHorizontal: 20, marginBottom: 12 },
  tiles: { gap: 12, paddingHorizontal: 16 },
})
