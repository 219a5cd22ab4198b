import type { ReactElement } from 'react'
import { StyleSheet, View } from 'react-native'
import { contrast, mix } from '../color'
import { type ColorToken, useTheme } from '../theme'
import { fixed } from '../tokens'
import { dsf } from './dsf'
import type { Family } from './faces'
import { TaText } from './TaText'
import { layoutParagraph, type TextRun } from './ta-layout'
import { type TypoSpec, typo } from './typo'

type Props = {
  /** The word in a sentence. Without it a plain block with a rule between its two lines. */
  variant?: 'sentence' | 'preview'
  /** How the word reads. */
  top: readonly TextRun[]
  /** How it is written, where that differs. */
  bottom?: string
  ink?: ColorToken
}

type SentenceProps = Props & {
  /** Of the reading. */
  size?: number
  /** Size of the written form, and height of the slot that it stands in. */
  kanji?: { size?: number; slot?: number }
  palt?: boolean
  /** "current" is the word being spoken or chosen. */
  state?: string
  /** Leaves a current word its colours. */
  preserveInk?: boolean
  /** Of the written form, and of the reading. */
  readColor?: string
  topColor?: string
  /** The caller draws the box around the current word. */
  boxed?: boolean
  serif?: boolean
  family?: Family
  /** False for neither the written form nor its slot. */
  slot?: boolean
  /** For a reading that can be tapped. */
  wrapTop?: (reading: ReactElement) => ReactElement
}

/** A word as it reads, and small below it as it is written. */
export function StackedBlock(props: SentenceProps) {
  return props.variant ? <SentenceBlock {...props} /> : <PlainBlock {...props} />
}

function SentenceBlock(props: SentenceProps) {
  const { c, color } = useTheme()
  const { ink = 'text', size = 22, kanji, palt = true, serif, bottom } = props
  const isCurrent = props.state === 'current'
  const isInked = isCurrent && !props.preserveInk
  const hasSlot = props.slot !== false
  const slotHeight = kanji?.slot ?? size / 2 + 3
  // A word takes the same room whether or not its written form shows.
  const ruleColor = bottom ? mix(c.panel, c.text, 0.7) : 'transparent'
  const style: TypoSpec = {
    family: serif ? 'jpSerif' : (props.family ?? 'jp'),
    size,
    weight: serif ? 600 : 500,
    lineHeight: 1.25,
    palt,
    color: ink,
  }

  const reading = (
    <View testID="sb-top" style={styles.reading}>
      <TaText
        raw
        style={style}
        colorValue={isInked ? clearestOn(c.panel) : props.topColor}
        runs={props.top}
      />
      {hasSlot && <Rule style={style} runs={props.top} color={ruleColor} />}
    </View>
  )
  return (
    <View
      testID="sb-block"
      style={[
        styles.block,
        isCurrent && !props.boxed && [styles.box, { backgroundColor: mix(c.panel, c.text, 0.18) }],
      ]}
    >
      {props.wrapTop?.(reading) ?? reading}
      {hasSlot && (
        // To screen readers, the reading that can be tapped stands for the word.
        <View
          testID="sb-slot"
          aria-hidden={props.wrapTop !== undefined}
          style={[styles.slot, { height: slotHeight }]}
        >
          {bottom && (
            <TaText
              raw
              style={{
                family: serif ? 'jpSerif' : 'jp',
                size: kanji?.size ?? size / 2 + 1,
                weight: 400,
                lineHeight: { px: slotHeight },
                palt: palt && kanji !== undefined,
                color: ink,
              }}
              colorValue={isInked ? color(ink) : (props.readColor ?? c.kanjiRead)}
            >
              {bottom}
            </TaText>
          )}
        </View>
      )}
    </View>
  )
}

const clearestOn = (ground: string) =>
  contrast(fixed.white, ground) >= contrast(fixed.black, ground) ? fixed.white : fixed.black

/** Where a speech point is underlined, its dots take the rule's place. */
function Rule(props: { style: TypoSpec; runs: readonly TextRun[]; color: string }) {
  const { style, runs, color: backgroundColor } = props
  if (!runs.some(run => run.kind === 'dot')) return <View style={{ height: 2, backgroundColor }} />
  const { runs: laid, widths } = layoutParagraph(style, runs, 0, dsf())
  return (
    <View style={{ height: 2, flexDirection: 'row' }}>
      {laid.map(({ run, start, end }) => {
        const width = widths.slice(start, end).reduce((sum, each) => sum + each, 0)
        const isRuled = run.kind === 'text' || run.kind === 'mark'
        return <View key={start} style={[{ width }, isRuled && { backgroundColor }]} />
      })}
    </View>
  )
}

function PlainBlock({ top, bottom, ink = 'text' }: Props) {
  const { c } = useTheme()
  return (
    <View testID="sb-block" style={styles.block}>
      <TaText raw align="center" style={{ ...typo.stackedReading, color: ink }} runs={top} />
      <View testID="sb-rule" style={[styles.rule, { backgroundColor: c.stackedRule }]} />
      {bottom && (
        <TaText raw align="center" style={{ ...typo.stackedKanji, color: 'stackedKanji' }}>
          {bottom}
        </TaText>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  block: { alignItems: 'center' },
  /** A word that is longer than a row breaks. */
  reading: { maxWidth: '100%' },
  /** Leaves taps to the reading. */
  slot: { marginTop: 1, pointerEvents: 'none' },
  box: { margin: -3, padding: 3, borderRadius: 5 },
  rule: { height: 1, alignSelf: 'stretch' },
})
