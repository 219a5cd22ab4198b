import { StyleSheet } from 'react-native'
import type { StudyLang } from '@/core/lang/packs'
import { asIs } from '@/core/ui-lang/ui-lang'
import { charOf } from '@/design/art/item-art'
import { youtubeChannelsOf } from '@/feeds/recs/featured'
import { SectionHeader } from '@/ui/kit/panel'
import { HScroll } from '@/ui/kit/screen'
import { CoverTile } from './CoverTile'

type Props = {
  studied: StudyLang
  /** Gets the address of a channel's feed. */
  onPick: (url: string) => void
}

/** Channels in the language that the user studies. */
export function YoutubeChannels({ studied, onPick }: Props) {
  const channels = youtubeChannelsOf(studied)
  if (channels.length === 0) return null
  return (
    <>
      <SectionHeader title="YouTube" style={styles.title} />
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
    </>
  )
}

const styles = StyleSheet.create({
  title: { marginTop: 24, marginHorizontal: 20, marginBottom: 12 },
  tiles: { gap: 12, paddingHorizontal: 16 },
})
