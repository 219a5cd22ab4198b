import { type ReactNode, useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { CLIP_DRILL_TEXT } from '@/clips/clip-text'
import {
  CLIP_DRILL_PASS_MS,
  type ClipDrill,
  drillAt,
  drillDone,
  drillErase,
  drillHint,
  drillKanaText,
  drillLine,
  drillPassed,
  drillSkip,
  drillType,
} from '@/clips/drill/drill'
import { studyingJapanese } from '@/core/lang/current'
import { schedule } from '@/core/state/frozen'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import type { TypingTarget } from '@/study/typing/target'
import { Button } from '@/ui/kit/buttons'
import { PageSheet } from '@/ui/kit/overlays/page-sheet'
import { Panel } from '@/ui/kit/panel'
import { IconButton } from '@/ui/kit/top-bar'
import { useDrillTexts } from '../../study/drill-texts'
import { AnswerRow } from './AnswerRow'
import { DrillInput } from './DrillInput'
import { DrillWords } from './DrillWords'
import { HelpKeys } from './HelpKeys'
import { useKeyboardInset } from './keyboard-room'
import { RomajiKeyboard } from './RomajiKeyboard'
import { TypingGuideButton, TypingGuideSheet } from './TypingGuide'
import { useTypingKeyboard } from './typing-keyboard'

type Props = { targets: readonly TypingTarget[]; onExit(): void }

/** Has the user type the sentences of a clip. */
export function ClipDrillSheet({ targets, onExit }: Props) {
  const { drill, change } = useClipDrill(targets)
  const { index } = drill
  const [isGuideOpen, setIsGuideOpen] = useState(false)
  const isJapanese = studyingJapanese() && targets[index]?.mode !== 'direct'
  const keyboard = useTypingKeyboard(isJapanese)
  const inset = useKeyboardInset()
  const choice = isJapanese ? keyboard.choice : undefined
  const line = drillLine(drill)
  const texts = useDrillTexts()
  // What the field holds says nothing of a unit that was skipped, so it starts anew.
  const [skips, setSkips] = useState(0)
  const moveTo = (to: number) => change(() => drillAt(targets, to))

  function hint(): void {
    change(drillHint)
    setIsGuideOpen(true)
  }
  function skip(): void {
    change(drillSkip)
    setSkips(count => count + 1)
  }
  return (
    <PageSheet
      title={CLIP_DRILL_TEXT.title}
      onClose={onExit}
      actions={
        <View style={styles.guide}>
          <TypingGuideButton keyboard={choice} />
        </View>
      }
      overlay={
        <>
          {line && keyboard.height > 0 && (
            <RomajiKeyboard
              light={line.answer?.light ?? []}
              onKey={key => change(now => drillType(now, key))}
              onErase={() => change(drillErase)}
              onSkip={skip}
              onHint={hint}
            />
          )}
          {isGuideOpen && (
            <TypingGuideSheet
              current={line?.current ?? null}
              keyboard={choice}
              onClose={() => setIsGuideOpen(false)}
            />
          )}
        </>
      }
    >
      <Places drill={drill} onMove={moveTo}>
        {line && keyboard.height === 0 && <HelpKeys onHint={hint} onSkip={skip} />}
      </Places>
      {line ? (
        <SentenceCard isPassed={line.passed}>
          <DrillWords {...line} reveal={false} hints />
          {line.answer && (
            <AnswerRow
              {...line.answer}
              flick={keyboard.kind === 'system' ? line.answer.flick : null}
            />
          )}
          <DrillInput
            label={texts.copyInput}
            kind={keyboard.kind}
            resetKey={`${index}:${skips}`}
            onKeys={keys => change(now => drillType(now, keys))}
            onErase={() => change(drillErase)}
            onText={(text, fromNow) => change(now => drillKanaText(now, text, fromNow))}
            onHardware={keyboard.onHardware}
          />
        </SentenceCard>
      ) : (
        <AllDone onAgain={() => moveTo(0)} />
      )}
      <View style={{ height: keyboard.kind === 'app' ? keyboard.height : inset }} />
    </PageSheet>
  )
}

/** Keys may come faster than the sheet is drawn, so each builds on what the last one made. */
function useClipDrill(targets: Props['targets']) {
  const [drill, setDrill] = useState(() => drillAt(targets, 0))
  const latest = useRef(drill)
  function change(next: (drill: ClipDrill) => ClipDrill): void {
    latest.current = next(latest.current)
    setDrill(latest.current)
  }
  useEffect(() => {
    if (!drillPassed(drill)) return
    return schedule(() => {
      if (latest.current !== drill) return
      latest.current = drillAt(drill.targets, drill.index + 1)
      setDrill(latest.current)
    }, CLIP_DRILL_PASS_MS)
  }, [drill])
  return { drill, change }
}

type PlacesProps = {
  drill: ClipDrill
  onMove(index: number): void
  /** Stands between the count and the arrows. */
  children: ReactNode
}

/** Tells which sentence it is, and goes to the others. */
function Places({ drill, onMove, children }: PlacesProps) {
  const { index, targets } = drill
  const isFirst = index === 0
  const isOver = drillDone(drill)
  return (
    <View style={styles.places}>
      <View style={styles.count}>
        <TaText raw style={{ ...typo.num12, color: 'text3' }}>
          {`${Math.min(index + 1, targets.length)} / ${targets.length}`}
        </TaText>
      </View>
      <View style={styles.help}>{children}</View>
      <IconButton
        icon="chev"
        rotate={180}
        size={16}
        color={isFirst ? 'text3' : 'text'}
        tap={{ label: CLIP_DRILL_TEXT.prev, disabled: isFirst, onPress: () => onMove(index - 1) }}
      />
      <IconButton
        icon="chev"
        size={16}
        color={isOver ? 'text3' : 'text'}
        tap={{ label: CLIP_DRILL_TEXT.next, disabled: isOver, onPress: () => onMove(index + 1) }}
      />
    </View>
  )
}

function SentenceCard({ isPassed, children }: { isPassed: boolean; children: ReactNode }) {
  const { c } = useTheme()
  return (
    <Panel style={[styles.card, { borderColor: isPassed ? c.ringRead : c.line }]}>{children}</Panel>
  )
}

function AllDone({ onAgain }: { onAgain(): void }) {
  return (
    <View role="status">
      <Panel style={styles.card}>
        <TaText align="center" style={{ ...typo.body, color: 'text' }}>
          {CLIP_DRILL_TEXT.done}
        </TaText>
        <View style={styles.again}>
          <Button
            label={CLIP_DRILL_TEXT.again}
            variant="outline"
            height={34}
            tap={{ label: CLIP_DRILL_TEXT.again, onPress: onAgain }}
          />
        </View>
      </Panel>
    </View>
  )
}

const styles = StyleSheet.create({
  guide: { alignItems: 'center', justifyContent: 'center', width: 44, height: 44 },
  places: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: -8,
    marginBottom: 4,
    marginLeft: 16,
    // The icon stands at the edge of the card, not its larger touch area.
    marginRight: 4,
  },
  count: { flex: 1 },
  help: { flexDirection: 'row', gap: 8 },
  card: { gap: 16, paddingVertical: 32, paddingHorizontal: 16 },
  again: { alignItems: 'center' },
})
