import { Children, isValidElement, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { dsf } from './dsf'
import { faceOf } from './faces'
import { placeText } from './line-box'
import type { TypoSpec } from './typo'

type Props = {
  children: ReactNode
  gap?: number
  /** Lets the last text take only the room that is left. */
  shrinkLast?: boolean
  /** Lets what has no room go on below. */
  wraps?: boolean
}

/** Texts of different styles side by side on one baseline. What is no text stands on it. */
export function BaselineRow({ children, gap, shrinkLast, wraps }: Props) {
  const items = Children.toArray(children)
  const baselines = items.map(baselineOf)
  const lowest = Math.max(0, ...baselines)
  return (
    <View style={[styles.row, wraps && styles.wrapping]}>
      {items.map((item, index) => (
        <View
          key={isValidElement(item) ? item.key : index}
          style={[
            !wraps && { marginTop: lowest - baselines[index]! },
            // With a `gap`, phones wrap rows that are as wide as their texts.
            index < items.length - 1 && { marginRight: gap },
            shrinkLast && index === items.length - 1 && styles.shrinking,
            wraps && styles.fitting,
          ]}
        >
          {item}
        </View>
      ))}
    </View>
  )
}

/** From the top of a text to its first baseline; 0 for anything else. */
function baselineOf(item: ReactNode): number {
  if (!isValidElement<{ style?: Partial<TypoSpec> }>(item)) return 0
  const { family, size, weight, ...style } = item.props.style ?? {}
  return family && size && weight ? firstBaseline({ ...style, family, size, weight }) : 0
}

/** From the top of a text in that style to its first baseline. */
export function firstBaseline(style: StyleBaseline): number {
  const { family, size, weight, palt, lineHeight: lh } = style
  const face = faceOf(family, weight, palt === true)
  return placeText({ face, size, lh }, [], dsf()).cssBaseline
}

type StyleBaseline = Pick<TypoSpec, 'family' | 'size' | 'weight'> & Partial<TypoSpec>

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  shrinking: { flexShrink: 1, minWidth: 0 },
  // Each row has a baseline of its own.
  wrapping: { flexWrap: 'wrap', alignItems: 'baseline', maxWidth: '100%' },
  fitting: { maxWidth: '100%' },
})
