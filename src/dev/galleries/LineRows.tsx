import { type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { StudyCue } from '@/analysis/item-study'
import type { TextRun } from '@/design/text/ta-layout'
import { IconPill, RepeatIconPill, RepeatPill, SentenceChip } from '@/player/parts/pills'
import { SpeechPointPanel, SpeechPointSummaryRow } from '@/player/parts/point-panel'
import { ReadingPointRow } from '@/player/views/ReadingPointRow'
import { SentenceCard } from '@/player/views/SentenceCard'
import { DeckSkin } from '@/ui/kit/deck-look'
import { ArticleLine } from '@/ui/transcript/ArticleLine'
import { toListRuns } from '@/ui/transcript/hits'
import { speechPointsOf } from '@/ui/transcript/points'
import { TranscriptRow } from '@/ui/transcript/TranscriptRow'
import { toStackedTokens } from '@/ui/transcript/tokens'
import { ARTICLE_LINES, SHOWCASE, wordsOf } from './demo-world'
import { Chips, FullBleed, IDLE, Sample } from './parts'

/** A transcript line in all its states, both plain and on the player's deck. */
export function LineRows() {
  const [isDeck, setIsDeck] = useState(false)
  return (
    <DeckSkin value={isDeck}>
      <Chips
        names={['in the deck']}
        on={isDeck ? ['in the deck'] : []}
        onPress={() => setIsDeck(!isDeck)}
      />
      <Cards />
      <TranscriptRows />
      <Points />
      <Pills />
      <ArticleLines />
    </DeckSkin>
  )
}

const words = wordsOf(SHOWCASE)
const LONG = Array.from({ length: 3 }, () => words).flat()
const NOTE = {
  text: '通常是不想当场拒绝，常常等于不行，长到一行放不下时换行',
  help: { tip: '说明', tap: { labelOverride: '怎么听出来' } },
}

function Cards() {
  const [isMasked, setIsMasked] = useState(true)
  const [hasFailed, setHasFailed] = useState(false)
  const flip = (name: string) => {
    if (name === 'masked') setIsMasked(!isMasked)
    if (name === 'failed') setHasFailed(!hasFailed)
  }
  const on = [isMasked && 'masked', hasFailed && 'failed']
  return (
    <>
      <Chips names={['masked', 'failed']} on={on.filter(name => name !== false)} onPress={flip} />
      <FullBleed>
        <SentenceCard
          no="086"
          sentence={{ tokens: words }}
          zh={hasFailed ? undefined : SHOWCASE.zh}
          zhSource="机翻 · Google 翻译"
          zhNote={hasFailed ? '这句没翻译成，检查一下网络' : undefined}
          actually={hasFailed ? undefined : NOTE}
          masked={isMasked ? { tap: { onPress: () => setIsMasked(false) } } : undefined}
        />
        <SentenceCard
          no="087"
          accessibilityLabel="很长的一句"
          sentence={{ tokens: LONG }}
          zh={SHOWCASE.zh}
          gate={{ label: '登录后看翻译', ...IDLE }}
        />
      </FullBleed>
    </>
  )
}

const found = (text: string, word: string): TextRun[] => {
  const [before, after] = text.split(word)
  return [
    { kind: 'text', text: before! },
    { kind: 'mark', mark: 'search', text: word },
    { kind: 'text', text: after ?? '' },
  ]
}

function TranscriptRows() {
  const row = (cue: StudyCue, no: string) => ({
    no,
    time: '1:02:43',
    runs: toListRuns(cue, 'list'),
    kanjiLine: cue.kanjiLine,
    tap: IDLE,
  })
  const written = SHOWCASE.kanjiLine!
  const hits = found(written, '嬉しい')
  return (
    <FullBleed>
      <Rows>
        <TranscriptRow {...row(SHOWCASE, '085')} saved />
        <TranscriptRow {...row(SHOWCASE, '086')} current saved runs={toListRuns(SHOWCASE, 'big')} />
        <TranscriptRow
          {...row(SHOWCASE, '087')}
          kanjiRuns={hits}
          hit={{ id: 'hit', focus: false }}
        />
        <TranscriptRow
          {...row(SHOWCASE, '088')}
          kanjiRuns={hits}
          hit={{ id: 'focus', focus: true }}
        />
        <TranscriptRow {...row(SHOWCASE, '089')} factor={1.33} kanjiGap={0} />
        {[true, false].map(past => (
          <TranscriptRow
            key={String(past)}
            {...row(SHOWCASE, past ? '090' : '1234')}
            saved={past}
            reading={SHOWCASE}
            past={past}
            divider={past}
          />
        ))}
      </Rows>
    </FullBleed>
  )
}

const Rows = ({ children }: { children: ReactNode }) => <View style={styles.rows}>{children}</View>

function Points() {
  const points = speechPointsOf(SHOWCASE)
  return (
    <FullBleed>
      <SpeechPointPanel count={points.length}>
        {points.map((point, index) => (
          <ReadingPointRow
            key={point.n}
            data={point}
            justRead={index === points.length - 1}
            reportTap={{ ...IDLE, disabled: index === 0 }}
            reported={index === 0}
            divider={index < points.length - 1}
          />
        ))}
      </SpeechPointPanel>
      <SpeechPointPanel count={1}>
        <SpeechPointSummaryRow {...points[0]!} lines="053 · 059" divider={false} />
      </SpeechPointPanel>
    </FullBleed>
  )
}

const Pills = () => (
  <Sample name="pills">
    <View style={styles.pills}>
      <RepeatPill on={false} count="∞" open toggleTap={IDLE} countTap={IDLE} />
      <RepeatPill on count={10} toggleTap={IDLE} countTap={IDLE} />
      <SentenceChip on muted no="053" tap={IDLE} />
      <SentenceChip muted no="1234" tap={IDLE} />
    </View>
    <View style={styles.pills}>
      <RepeatIconPill on={false} count={3} open toggleTap={IDLE} countTap={IDLE} />
      <RepeatIconPill on count="∞" toggleTap={IDLE} countTap={IDLE} />
      <IconPill icon="keyboard" label="练习" on dim tap={{}} />
      <IconPill icon="headphones" label="听写，要有文稿" on={false} dim tap={{}} />
      <IconPill label="语速" value="0.75×" on={false} tap={IDLE} />
    </View>
  </Sample>
)

function ArticleLines() {
  const [at, setAt] = useState(1)
  const [isMasked, setIsMasked] = useState(true)
  return (
    <FullBleed>
      {ARTICLE_LINES.map((cue, index) => {
        const isCurrent = index === at
        return (
          <ArticleLine
            key={cue.index}
            no={String(index + 1)}
            saved={index < 2}
            current={isCurrent}
            tokens={toStackedTokens(cue)}
            zh={isCurrent ? cue.zh : undefined}
            maskTap={isMasked ? { onPress: () => setIsMasked(false) } : undefined}
            tap={{ onPress: () => setAt(index) }}
            memoKey={`${cue.index} ${isCurrent} ${isMasked}`}
          />
        )
      })}
    </FullBleed>
  )
}

const styles = StyleSheet.create({
  rows: { marginHorizontal: 12 },
  pills: { flexDirection: 'row', alignItems: 'center', gap: 5 },
})
