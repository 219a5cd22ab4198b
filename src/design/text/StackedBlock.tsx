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
  /**
   * A word within a sentence. If missing, a plain block with a line between reading and written
   * form.
   */
  variant?: 'sentence' | 'preview'
  /** The word's reading. */
  top: readonly TextRun[]
  /** The written form, if it differs from the reading. */
  bottom?: string
  ink?: ColorToken
}

type SentenceProps = Props & {
  /** Font size of the reading. */
  size?: number
  /** Font size of the written form, and height of the slot for it. */
  kanji?: { size?: number; slot?: number }
  palt?: boolean
  /** "current" is the word being spoken or selected. */
  state?: string
  /** Keeps the colours of a current word. */
  preserveInk?: boolean
  /** Colours of the written form and of the reading. */
  readColor?: string
  topColor?: string
  /** Whether the caller draws the box around the current word. */
  boxed?: boolean
  serif?: boolean
  family?: Family
  /** False hides both the written form and its slot. */
  slot?: boolean
  /** Wraps the reading, for instance to make it tappable. */
  wrapTop?: (reading: ReactElement) => ReactElement
}

/** A word's reading, with its written form in small type below. */
export function StackedBlock(props: SentenceProps) {
  return props.variant ? <SentenceBlock {...props} /> : <PlainBlock {...props} />
}

function SentenceBlock(props: SentenceProps) {
  const { c, color } = useTheme()
  const { ink = 'text', size = 22, kanji, palt = true, serif, bottom } = props
  const isCurrent = props.state === 'current'
  const hasContrastColor = isCurrent && !props.preserveInk
  const hasSlot = props.slot !== false
  const slotHeight = kanji?.slot ?? size / 2 + 3
  // The rule is always there, so that a word's height doesn't depend on its written form.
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
        colorValue={hasContrastColor ? clearestOn(c.panel) : props.topColor}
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
        // If the reading is tappable, screen readers read that instead.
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
              colorValue={hasContrastColor ? color(ink) : (props.readColor ?? c.kanjiRead)}
            >
              {bottom}
            </TaText>
          )}
        </View>
      )}
    </View>
  )
}

const clearestOn = (background: string) =>
  contrast(fixed.white, background) >= contrast(fixed.black, background) ? fixed.white : fixed.black

/** Draws the rule, or the dots of a speech point instead. */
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
  /** Wraps a word that is wider than the row. */
  reading: { maxWidth: '100%' },
  /** Passes taps to the reading. */
  slot: { marginTop: 1, pointerEvents: 'none' },
  box: { margin: -3, padding: 3, borderRadius: 5 },
  rule: { height: 1, alignSelf: 'stretch' },
})
