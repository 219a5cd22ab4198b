import { type ReactNode, useState } from 'react'
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native'
import type { SpeechCat } from '@/analysis/rules/speech-cats'
import { useAccessibilityLabel, usePageName } from '@/core/ui-lang/ui-lang'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { type ControlTapProps, Tap } from '@/nav/tap'
import { KEEPS_FILLS } from '../kit/contrast-themes'
import { DeckSkin } from '../kit/deck-look'
import { HScroll } from '../kit/h-scroll'
import { useNamedGroup } from '../kit/named-group'
import { ModalWindow } from '../kit/overlays/modal-window'
import {
  SegmentContent,
  type SegmentOption,
  useHasSegmentIcons,
  useSegmentTap,
} from '../kit/segment-content'
import { Shrink } from '../kit/shrink'
import { Frost, SKIN_RADIUS, SkinGrain, useFrostEdge, useSkin } from './surfaces'

// Frosted versions of the plain components.

type TileProps = {
  radius: number
  style?: StyleProp<ViewStyle>
  accessibilityLabel?: string
  children?: ReactNode
}

/** A translucent tile that shows the page's backdrop. */
export function FlatFrost({ radius, style, accessibilityLabel, children }: TileProps) {
  const fill = { backgroundColor: useSkin().frost, borderRadius: radius }
  const edge = useFrostEdge()
  return (
    <View {...useNamedGroup(accessibilityLabel)} style={[styles.tile, fill, edge, style]}>
      <SkinGrain radius={radius} />
      {children}
    </View>
  )
}

export function SkinTitle({ text, style }: { text: string; style?: StyleProp<ViewStyle> }) {
  return (
    <View style={[styles.title, style]}>
      <TaText
        heading={1}
        style={{
          family: 'cn',
          size: 34,
          weight: 800,
          lineHeight: 1.2,
          letterSpacing: { px: -0.6 },
          color: 'skin.text',
        }}
      >
        {usePageName(text)}
      </TaText>
    </View>
  )
}

type RoundButtonProps = {
  icon: IconName
  iconSize?: number
  /** Margin around the touch area, which is larger than the visible button. */
  margin?: number
  tap: ControlTapProps
}

export function RoundButton({ icon, iconSize = 18, margin, tap }: RoundButtonProps) {
  return (
    <Tap {...tap} box={{ w: layout.hit, h: layout.hit, m: margin }} style={styles.centred}>
      <Frost radius={SKIN_RADIUS.round} style={[styles.round, styles.centred]}>
        <Icon name={icon} size={iconSize} color="skin.text" />
      </Frost>
    </Tap>
  )
}

/** A frosted card that contains rows. */
export function SkinGroup({ style, ...rest }: Omit<TileProps, 'radius'>) {
  return (
    <DeckSkin value={true}>
      <FlatFrost {...rest} radius={20} style={[styles.group, style]} />
    </DeckSkin>
  )
}

type SegmentedProps = {
  options: readonly SegmentOption[]
  /** Index of the selected option. */
  value: number
  style?: StyleProp<ViewStyle>
  accessibilityLabel?: string
}

export function SkinSegmented({ options, value, style, accessibilityLabel }: SegmentedProps) {
  const { width } = useWindowDimensions()
  /** The widest window in which the segments didn't fit with their icons. */
  const [noIconWidth, setNoIconWidth] = useState(0)
  /** The widest window in which they didn't fit even without icons. Counts are hidden there. */
  const [noCountWidth, setNoCountWidth] = useState(0)
  const hidesIcon = !useHasSegmentIcons() || width <= noIconWidth
  return (
    <View role="radiogroup" aria-label={useAccessibilityLabel(accessibilityLabel)} style={style}>
      <FlatFrost radius={SKIN_RADIUS.seg} style={styles.segments}>
        <HScroll
          contentStyle={styles.scrolled}
          onOverflow={() => (hidesIcon ? setNoCountWidth : setNoIconWidth)(width)}
        >
          {options.map((option, index) => (
            <Segment
              key={option.label}
              option={width <= noCountWidth ? { ...option, count: undefined } : option}
              isSelected={index === value}
              hidesIcon={hidesIcon}
            />
          ))}
        </HScroll>
      </FlatFrost>
    </View>
  )
}

type SegmentProps = { option: SegmentOption; isSelected: boolean; hidesIcon: boolean }

function Segment({ option, isSelected, hidesIcon }: SegmentProps) {
  const { tap, ...tip } = useSegmentTap(option)
  const selectedFill = { backgroundColor: useSkin().segOn, ...KEEPS_FILLS }
  const color = isSelected ? 'skin.segOnText' : 'skin.text2'
  return (
    <Tap
      role="radio"
      {...tap}
      selected={isSelected}
      checked={isSelected}
      style={[styles.segment, styles.centred, isSelected && selectedFill]}
    >
      <SegmentContent
        {...tip}
        option={option}
        hidesIcon={hidesIcon}
        label={{ family: 'cn', size: 13.5, weight: 600, color }}
        count={{ family: 'mono', size: 12, weight: 600, color }}
      />
    </Tap>
  )
}

type CountProps = { count: number; weight: 400 | 600; color: 'skin.chipOnText' | 'skin.text2' }

const Count = ({ count, weight, color }: CountProps) => (
  <TaText wrap="nowrap" style={{ family: 'mono', size: 12, weight, color }}>
    {String(count)}
  </TaText>
)

type ChipProps = {
  on: boolean
  label: string
  /** The label is the user's own text. */
  raw?: true
  count?: number
  /** The category of speech points that the chip filters by. */
  dot?: SpeechCat
  tap: ControlTapProps
}

export function SkinChip({ on, label, raw, count, dot, tap }: ChipProps) {
  const skin = useSkin()
  const theme = useTheme()
  const color = on ? 'skin.chipOnText' : 'skin.text2'
  const hasDot = !on && dot !== undefined
  const content = (
    <View style={[styles.chip, { gap: hasDot ? 6 : 4 }]}>
      {hasDot && <View style={[styles.dot, { backgroundColor: theme.color(`speech.${dot}`) }]} />}
      <Shrink>
        <TaText
          wrap={raw ? 'ellipsis' : 'nowrap'}
          raw={raw}
          style={{ family: 'cn', size: 14, weight: on ? 600 : 500, color }}
        >
          {label}
        </TaText>
      </Shrink>
      {count !== undefined && <Count count={count} weight={on ? 600 : 400} color={color} />}
    </View>
  )
  return (
    <Tap
      {...tap}
      selected={on}
      box={{ h: layout.hit, m: [-6, 0] }}
      style={styles.centredVertically}
    >
      {on ? (
        <View style={{ backgroundColor: skin.chipOn, borderRadius: 16, ...KEEPS_FILLS }}>
          {content}
        </View>
      ) : (
        <FlatFrost radius={16}>{content}</FlatFrost>
      )}
    </Tap>
  )
}

type PillProps = {
  icon: IconName
  label: string
  big?: boolean
  disabled?: boolean
  tap: ControlTapProps
}

/** A small frosted button. */
export function FrostPill({ icon, label, big, tap, disabled = tap.disabled }: PillProps) {
  return (
    <Tap {...tap} disabled={disabled} style={disabled && styles.disabled}>
      <FlatFrost
        radius={big ? SKIN_RADIUS.newList : 17}
        style={[styles.pill, big ? styles.bigPill : styles.smallPill]}
      >
        <Icon name={icon} size={big ? 17 : 15} color="skin.text" />
        <TaText
          wrap="nowrap"
          style={{ family: 'cn', size: big ? 15 : 14, weight: big ? 600 : 500, color: 'skin.text' }}
        >
          {label}
        </TaText>
      </FlatFrost>
    </Tap>
  )
}

type OverTabsProps = { hidden?: boolean; onClose: () => void; children: ReactNode }

/** A window that a page shows above the tab bar and the mini player. */
export const OverTabs = (props: OverTabsProps) => <ModalWindow {...props} />

const styles = StyleSheet.create({
  tile: { overflow: 'hidden' },
  title: { marginHorizontal: 20 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  centredVertically: { justifyContent: 'center' },
  round: { width: 38, height: 38 },
  group: { marginHorizontal: 12, paddingVertical: 4 },
  segments: { flexDirection: 'row', height: 44, padding: 4 },
  scrolled: { flexGrow: 1 },
  // Not an equal share, because words in other languages can be longer than the Chinese ones.
  segment: { flexGrow: 1, flexDirection: 'row', gap: 4, paddingHorizontal: 6, borderRadius: 18 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: 240,
    height: 32,
    paddingHorizontal: 14,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  pill: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  bigPill: { height: 42, paddingLeft: 14, paddingRight: 18 },
  smallPill: { height: 34, paddingLeft: 12, paddingRight: 14 },
  disabled: { opacity: 0.5 },
})
