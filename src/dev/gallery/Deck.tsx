import { type ReactNode, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { RubySentence } from '@/design/transcript/RubySentence'
import { DeckBackdrop, DeckFade, Grain } from '@/player/chrome/deck/backdrop'
import { DeckCard } from '@/player/chrome/deck/DeckCard'
import { DECK_DOCK } from '@/player/chrome/deck/dock-room'
import { FoldPill } from '@/player/chrome/deck/FoldPill'
import { NextStack, PastStack } from '@/player/chrome/deck/stacks'
import { DeckSkin, DeckTint } from '@/ui/kit/deck-look'
import { Panel } from '@/ui/kit/panel'
import { SampleDock } from './Docks'
import { EPISODE_LINES, REMOTE_COVER, SHOWCASE, wordsOf } from './demo-world'
import { Chips } from './parts'

export function Deck({ chips }: { chips: ReactNode }) {
  const [line, setLine] = useState(EPISODE_LINES.indexOf(SHOWCASE))
  const [heard, setHeard] = useState('')
  const [isGrainy, setIsGrainy] = useState(false)
  const [hasCover, setHasCover] = useState(true)
  const [isLong, setIsLong] = useState(false)
  const [isDragging, setIsDragging] = useState(false)
  const [before, current, after] = [line - 1, line, line + 1].map(at => EPISODE_LINES[at])
  const go = (way: number, deed: string) => {
    setHeard(deed)
    setLine(Math.min(EPISODE_LINES.length - 1, Math.max(0, line + way)))
  }
  const no = (index: number) => String(index).padStart(3, '0')
  const lookUp = { onPress: () => setHeard('word') }
  return (
    <DeckSkin value={true}>
      <DeckTint value="#C8643C">
        <View style={styles.deck}>
          <DeckBackdrop uri={hasCover ? REMOTE_COVER : null} />
          {isGrainy && <Grain />}
          <View style={styles.deckTop}>
            {chips}
            <Chips
              names={['grain', 'cover', 'long']}
              on={[isGrainy && 'grain', hasCover && 'cover', isLong && 'long'].filter(
                name => name !== false,
              )}
              onPress={name => {
                if (name === 'grain') setIsGrainy(!isGrainy)
                if (name === 'cover') setHasCover(!hasCover)
                if (name === 'long') setIsLong(!isLong)
              }}
            />
            <TaText raw testID="heard" style={{ ...typo.num11, color: 'text2' }}>
              {heard}
            </TaText>
          </View>
          <ScrollView scrollEnabled={!isDragging} contentContainerStyle={styles.lines}>
            {before ? (
              <PastStack
                no={no(before.index)}
                text={before.kanjiLine ?? before.text}
                tap={{ labelOverride: '摊开全文' }}
              />
            ) : (
              <PastStack
                text={`文稿 · ${EPISODE_LINES.length} 句`}
                tap={{ labelOverride: '摊开全文' }}
              />
            )}
            <DeckCard
              index={current!.index}
              frozen={false}
              onNext={() => go(1, 'next')}
              onPrev={() => go(-1, 'previous')}
              onTap={() => go(0, 'again')}
              onDrag={setIsDragging}
            >
              <View style={styles.deckCard}>
                <Panel padding={14} style={[styles.card, isLong && styles.longCard]}>
                  <RubySentence
                    tokens={wordsOf(current!).map(word => ({ ...word, tap: lookUp }))}
                  />
                </Panel>
              </View>
            </DeckCard>
            {after && (
              <NextStack
                no={no(after.index)}
                tokens={line % 2 ? wordsOf(after) : []}
                text={after.kanjiLine ?? after.text}
                tap={{ labelOverride: `下一句：${after.text}`, onPress: () => go(1, 'next') }}
              />
            )}
          </ScrollView>
          <DeckFade />
          <FoldPill bottom={DECK_DOCK + 10} tap={{ labelOverride: '收起全文' }} />
          <SampleDock rows={1} />
        </View>
      </DeckTint>
    </DeckSkin>
  )
}

const styles = StyleSheet.create({
  deck: { flex: 1, overflow: 'hidden' },
  deckTop: { paddingTop: 54, paddingHorizontal: 16, gap: 8 },
  lines: { paddingBottom: DECK_DOCK + 20 },
  deckCard: { paddingTop: 10 },
  card: { marginHorizontal: 12 },
  longCard: { minHeight: 700 },
})
