import { StyleSheet, View } from 'react-native'
import type { ItemKey } from '@/core/db/keys'
import { asIs } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { openItem } from '@/feeds/source/actions'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { playOrToggle } from '@/playback/queue/play-queue'
import { useRowPlay } from '@/playback/queue/queue-view'
import { SkinCircle } from '@/ui/pages/source-parts'

// Buttons at the right end of an item's row.

export const SmallOutline = ({ label, tap }: { label: string; tap: ControlTapProps }) => (
  <Tap {...tap} box={{ h: layout.hit, m: [-8, 0] }} style={styles.target}>
    <View style={[styles.pill, { borderColor: useTheme().c.outline }]}>
      <TaText wrap="nowrap" style={{ ...typo.caption, color: 'text' }}>
        {label}
      </TaText>
    </View>
  </Tap>
)

/** Plays or pauses an episode of the library. */
export function LivePlay({ itemKey, title }: { itemKey: ItemKey; title: string }) {
  const state = useRowPlay(itemKey)
  const isPlaying = state === 'playing'
  function onPress(): void {
    if (state === null) openItem(itemKey)
    playOrToggle(itemKey)
  }
  return (
    <SkinCircle
      icon={isPlaying ? 'pause' : 'play'}
      on={state !== null}
      tap={{ onPress, labelOverride: `${isPlaying ? '暂停' : '播放'} ${asIs(title)}` }}
    />
  )
}

const styles = StyleSheet.create({
  target: { justifyContent: 'center' },
  pill: {
    height: 28,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 14,
  },
})
