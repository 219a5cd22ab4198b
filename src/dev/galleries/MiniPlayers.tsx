import { type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { MiniPlayer } from '@/player/chrome/frame/MiniPlayer'
import { Button } from '@/ui/kit/buttons'
import { PageLayer } from '@/ui/kit/overlays/page-layer'
import { ARTICLE, EPISODE, SHOW, SHOW_COVER } from './demo-world'
import { FullBleed, GalleryPage } from './parts'

const TITLE = [{ kind: 'text', text: EPISODE.title }] as const

export function MiniPlayers({ chips }: { chips: ReactNode }) {
  const [playing, setPlaying] = useState(false)
  const [isOpen, setIsOpen] = useState(false)
  const [taps, setTaps] = useState(0)
  const common = {
    no: '#128',
    runs: TITLE,
    playing,
    bodyTap: { labelOverride: '回到播放页', onPress: () => setTaps(taps + 1) },
    toggleTap: {
      labelOverride: playing ? '暂停' : '播放',
      onPress: () => setPlaying(!playing),
    },
  }
  const art = { ...SHOW_COVER, size: 38 }
  const players = [
    <MiniPlayer key="all" {...common} bottom={4} art={art} sub={SHOW.title} progress={0.4} />,
    <MiniPlayer key="number" {...common} bottom={4} demo />,
    <MiniPlayer
      key="buttons"
      {...common}
      bottom={4}
      demo
      sub={SHOW.title}
      progress={1}
      replayTap={{}}
      queueTap={{ labelOverride: '队列' }}
    />,
  ]
  return (
    <>
      <GalleryPage>
        {chips}
        <TaText raw style={{ ...typo.num11, color: 'text2' }}>{`opened ${taps} times`}</TaText>
        {players.map(player => (
          <FullBleed key={player.key}>
            <View style={styles.bar}>{player}</View>
          </FullBleed>
        ))}
        <Button
          variant="primary"
          height={40}
          label="打开书"
          tap={{ onPress: () => setIsOpen(true) }}
        />
      </GalleryPage>
      {isOpen && <SampleLayer onClose={() => setIsOpen(false)} player={common} />}
    </>
  )
}

type SampleLayerProps = {
  onClose: () => void
  player: Omit<Parameters<typeof MiniPlayer>[0], 'bottom'>
}

function SampleLayer({ onClose, player }: SampleLayerProps) {
  return (
    <PageLayer
      title={ARTICLE.title}
      onClose={onClose}
      overlay={<MiniPlayer {...player} progress={0.4} bottom={12} />}
    >
      {Array.from({ length: 30 }, (_, index) => (
        <View key={index.toString()} style={styles.layerRow}>
          <TaText style={{ ...typo.body, color: 'text' }}>{`第 ${index + 1} 章`}</TaText>
        </View>
      ))}
    </PageLayer>
  )
}

const styles = StyleSheet.create({
  bar: { height: 64 },
  layerRow: { paddingHorizontal: 20, paddingVertical: 10 },
})
