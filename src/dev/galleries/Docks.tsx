import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { ControlKey, SaveKey } from '@/player/chrome/dock/ControlKey'
import { PlayButton, type RingSpec } from '@/player/chrome/dock/PlayButton'
import { PlayerDock } from '@/player/chrome/dock/PlayerDock'
import { IconPill, RepeatIconPill } from '@/player/parts/pills'
import { DeckSkin } from '@/ui/kit/deck-look'
import { ProgressBar } from '@/ui/kit/progress-bar'
import { FullBleed, Sample } from './parts'

const RINGS: { pass: number; ring?: RingSpec }[] = [
  { pass: 0 },
  { pass: 2, ring: { total: 3, done: 1, current: 2 } },
  { pass: 12, ring: { total: 2, done: 1 } },
  { pass: 100, ring: { total: 1, done: 1 } },
  { pass: 1, ring: { total: 10, done: 0 } },
]

export function Docks() {
  return (
    <>
      {[false, true].map(isDeck => (
        <DeckSkin key={String(isDeck)} value={isDeck}>
          <Sample name={isDeck ? 'in the deck' : 'plain'}>
            <FullBleed>
              <View style={styles.frame}>
                <SampleDock rows={1} />
              </View>
              <View style={[styles.frame, styles.high]}>
                <SampleDock rows={2} hasEdge />
              </View>
            </FullBleed>
            <View style={styles.row}>
              {RINGS.map(({ pass, ring }) => (
                <PlayButton key={pass} playing pass={pass} ring={ring} tap={{}} />
              ))}
            </View>
          </Sample>
        </DeckSkin>
      ))}
      <Sample name="keys">
        <View style={styles.row}>
          <ControlKey icon="next" tap={{ labelOverride: '下一句' }} />
          <ControlKey icon="next" label="下一条" tap={{}} />
          <ControlKey text="0.9×" tap={{}} />
          <ControlKey saved icon="saved" label="已收藏" tap={{}} />
          <ControlKey disabled icon="sentenceStop" tap={{ labelOverride: '自动暂停，要有文稿' }} />
        </View>
      </Sample>
    </>
  )
}

export function SampleDock({ rows, hasEdge }: { rows: number; hasEdge?: boolean }) {
  const [playing, setPlaying] = useState(true)
  const [isSaved, setIsSaved] = useState(false)
  const [isStopping, setIsStopping] = useState(false)
  const [isRepeating, setIsRepeating] = useState(true)
  const [isPicking, setIsPicking] = useState(false)
  const pills = (
    <>
      <RepeatIconPill
        on={isRepeating}
        count={3}
        open={isPicking}
        toggleTap={{ onPress: () => setIsRepeating(!isRepeating) }}
        countTap={{ onPress: () => setIsPicking(!isPicking) }}
      />
      <IconPill label="语速 1.0×" value="1.0×" on={false} tap={{}} />
      <IconPill icon="keyboard" label="练习，要有文稿" on={false} dim tap={{}} />
      <IconPill icon="headphones" label="听写" on tap={{}} />
      <IconPill icon="shadow" label="跟读" on={false} tap={{}} />
    </>
  )
  return (
    <PlayerDock
      edge={hasEdge && <ProgressBar value={0.4} />}
      head={
        hasEdge && <TaText style={{ ...typo.caption, color: 'text2' }}>第 3 句，共 40 句</TaText>
      }
      keys={
        <>
          <ControlKey
            icon="sentenceStop"
            saved={isStopping}
            tap={{
              k: 'autoPause',
              labelOverride: '自动暂停',
              onPress: () => setIsStopping(!isStopping),
            }}
          />
          <ControlKey icon="prev" tap={{ k: 'prev', label: '上一句' }} />
          <PlayButton
            playing={playing}
            pass={2}
            ring={{ total: 3, done: 1, current: 2 }}
            tap={{ k: 'play', onPress: () => setPlaying(!playing) }}
          />
          <ControlKey icon="next" tap={{ k: 'next', label: '下一句' }} />
          <SaveKey saved={isSaved} tap={{ k: 'save', onPress: () => setIsSaved(!isSaved) }} />
        </>
      }
      pills={Array.from({ length: rows }, () => pills)}
    />
  )
}

const styles = StyleSheet.create({
  frame: { height: 190 },
  high: { height: 250 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
})
