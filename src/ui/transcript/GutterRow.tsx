import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import type { LineHeight } from '@/design/text/line-box'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { useDeckSkin } from '@/ui/kit/deck-look'
import { SavedMark } from './SavedMark'

type Variant = {
  width: number
  paddingTop: number
  paddingBottom: number
  size: number
  lineHeight: LineHeight
  subLineHeight: LineHeight
  /** Font weight of the current line. */
  currentWeight?: 600
}

const VARIANTS = {
  transcript: {
    width: 60,
    paddingTop: 8,
    paddingBottom: 8,
    size: 11,
    lineHeight: 1.45,
    subLineHeight: 1.45,
    currentWeight: 600,
  },
  article: {
    width: 40,
    paddingTop: 8,
    paddingBottom: 8,
    size: 11,
    lineHeight: 'normal',
    subLineHeight: 'normal',
  },
  savedNew: {
    width: 44,
    paddingTop: 8,
    paddingBottom: 8,
    size: 12,
    lineHeight: 1.35,
    subLineHeight: { px: 16.2 },
  },
  savedSeen: {
    width: 56,
    paddingTop: 12,
    paddingBottom: 4,
    size: 11,
    lineHeight: 1.45,
    subLineHeight: 1.45,
  },
  savedDone: {
    width: 44,
    paddingTop: 12,
    paddingBottom: 12,
    size: 12,
    lineHeight: 1.35,
    subLineHeight: { px: 16.2 },
  },
} satisfies Record<string, Variant>

const DECK_WIDTH = 44

type Props = {
  variant: keyof typeof VARIANTS
  no: string
  /** Below the number: a time or an episode. */
  sub?: string
  /** The line is being played. */
  current?: boolean
  /** The line is saved. */
  star?: boolean
  extra?: ReactNode
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

/** A line with its number in a gutter. */
export function GutterRow(props: Props) {
  const { variant, no, sub, current = false, star, extra, style, children } = props
  const { c } = useTheme()
  const isDeck = useDeckSkin()
  const look: Variant = VARIANTS[variant]
  const { size, lineHeight, subLineHeight, paddingTop, paddingBottom } = look
  // A minimum, because the times of a long episode are wider.
  const minWidth = isDeck && variant === 'transcript' ? DECK_WIDTH : look.width
  const surface = !isDeck && {
    borderRightWidth: 1,
    borderColor: c.line,
    backgroundColor: current ? c.gutterCurrent : c.gutter,
  }
  const textStyle = {
    family: 'mono',
    weight: (current && look.currentWeight) || 400,
    color: current ? 'text' : 'text3',
  } as const
  return (
    <View style={[styles.row, style]}>
      <View
        testID="gutter"
        style={[styles.gutter, { minWidth, paddingTop, paddingBottom }, surface]}
      >
        <TaText raw wrap="nowrap" style={{ ...textStyle, size, lineHeight }}>
          {no}
        </TaText>
        {sub !== undefined && (
          <TaText raw wrap="nowrap" style={{ ...textStyle, size: 11, lineHeight: subLineHeight }}>
            {sub}
          </TaText>
        )}
        {star && <SavedMark size={12} color={current ? 'text' : 'text2'} />}
        {extra}
      </View>
      <View style={styles.content}>{children}</View>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  gutter: { alignItems: 'flex-end', paddingRight: 8 },
  content: { flex: 1, minWidth: 0 },
})
