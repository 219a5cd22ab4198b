import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSpoken } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type ColorToken, useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { type ControlTapProps, Tap } from '@/nav/tap'
import {
  answerFlick,
  answerKeys,
  answerNote,
  KANA_PAGES,
  type KanaCell,
  type KanaPage,
  locateKana,
} from '@/study/typing/kana-guide'
import type { CurrentUnit } from '@/study/typing/typed-line-view'
import { useTypingWeak, weakList } from '@/study/typing/weak'
import { DeckSkin } from '@/ui/kit/deck-look'
import { PageSheet } from '@/ui/kit/overlays/page-sheet'
import { Panel } from '@/ui/kit/panel'
import { Segmented } from '@/ui/kit/segmented'
import { SettingRow } from '@/ui/kit/settings-rows'
import type { KeyboardChoice } from './keyboard-choice'
import { plain } from './plain'

type ButtonProps = {
  /** Where Japanese is typed. */
  keyboard?: KeyboardChoice
}

/** Opens the guide. */
export function TypingGuideButton({ keyboard }: ButtonProps) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Tap
        label="打字提示"
        expanded={isOpen}
        onPress={() => setIsOpen(true)}
        box={BUTTON_TARGET}
        style={styles.centred}
      >
        <Icon name="keyboard" size={16} color="text2" />
      </Tap>
      {isOpen && (
        <TypingGuideSheet current={null} keyboard={keyboard} onClose={() => setIsOpen(false)} />
      )}
    </>
  )
}

/** Reaches out of its row and over its neighbours. */
const BUTTON_TARGET: ControlTapProps['box'] = { w: layout.hit, h: layout.hit, m: [-11, -14] }

type SheetProps = ButtonProps & { current: CurrentUnit | null; onClose(): void }

/** Tells how kana are typed. */
export function TypingGuideSheet({ current, keyboard, onClose }: SheetProps) {
  const [selected, setSelected] = useState(current?.kana ?? null)
  const [pageId, setPageId] = useState(() => (selected && locateKana(selected)?.page) || 'basic')
  const page = KANA_PAGES.find(({ id }) => id === pageId)!

  function select(kana: string): void {
    setSelected(kana)
    const place = locateKana(kana)
    if (place) setPageId(place.page)
  }
  return (
    // A page of its own, whatever it was opened from.
    <DeckSkin value={false}>
      <PageSheet title="提示" onClose={onClose}>
        <View style={styles.content}>
          {current && <UnitCard {...current} hasFlick={keyboard?.system ?? false} />}
          <WeakUnits selected={selected} onSelect={select} />
          <Segmented
            grow
            accessibilityLabel="假名表"
            options={KANA_PAGES.map(({ id, title }) => ({
              label: title,
              tap: { label: title, onPress: () => setPageId(id) },
            }))}
            value={KANA_PAGES.indexOf(page)}
          />
          <KanaTable page={page} selected={selected} />
          <TaText style={{ ...plain('cn', 12), color: 'text3' }}>
            片假名照平假名打：ジェンダー → jenda-
          </TaText>
        </View>
        {keyboard?.hasJa && <KeyboardRow {...keyboard} />}
      </PageSheet>
    </DeckSkin>
  )
}

/** How the unit that a drill is at is typed. */
function UnitCard({ kana, shown, units, pos, hasFlick }: CurrentUnit & { hasFlick: boolean }) {
  const { c } = useTheme()
  const keys = answerKeys(units, pos)
  const flick = hasFlick && answerFlick(kana)
  const note = answerNote(kana)
  const extras = [flick && `九宫格 ${flick}`, note].filter(Boolean)
  const spoken = useSpoken([`${shown} 按 ${keys}`, ...extras].join('，'))
  if (!keys) return null
  return (
    <View accessible aria-label={spoken} style={[styles.unit, { backgroundColor: c.chipOn }]}>
      <TaText raw wrap="nowrap" style={{ ...plain('jp', 34, 700), color: 'chipOnText' }}>
        {shown}
      </TaText>
      <TaText raw wrap="nowrap" style={{ ...plain('mono', 24, 600), color: 'chipOnText' }}>
        {keys}
      </TaText>
      {flick && (
        <TaText raw wrap="nowrap" style={{ ...plain('jp', 20), color: 'chipOnText' }}>
          {flick}
        </TaText>
      )}
      {note && (
        <View style={styles.note}>
          <TaText align="right" style={{ ...plain('cn', 13), color: 'chipOnText' }}>
            {note}
          </TaText>
        </View>
      )}
    </View>
  )
}

type WeakProps = { selected: string | null; onSelect(kana: string): void }

/** What the user keeps getting stuck at. */
function WeakUnits({ selected, onSelect }: WeakProps) {
  const { c } = useTheme()
  useTypingWeak()
  const units = weakList()
  if (units.length === 0) return null
  return (
    <View style={styles.weak}>
      <TaText style={{ ...plain('cn', 13), color: 'text2' }}>常错</TaText>
      {units.map(unit => {
        const isSelected = unit === selected
        return (
          <Tap
            key={unit}
            labelOverride={`常错 ${unit}`}
            selected={isSelected}
            onPress={() => onSelect(unit)}
            hitSlop={{ top: 6, bottom: 6, left: 4, right: 4 }}
            style={[styles.chip, { backgroundColor: isSelected ? c.primary : c.track }]}
          >
            <TaText
              raw
              wrap="nowrap"
              style={{ ...plain('jp', 15, 600), color: isSelected ? 'onPrimary' : 'text' }}
            >
              {unit}
            </TaText>
          </Tap>
        )
      })}
    </View>
  )
}

type TableProps = { page: KanaPage; selected: string | null }

function KanaTable({ page: { id, cols, cells }, selected }: TableProps) {
  const isMeant = (kana: string) =>
    kana === selected || (id === 'special' && selected?.length === 1 && kana.includes(selected))
  return (
    <View style={styles.table}>
      {cells.map((cell, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: empty cells are all the same.
        <View key={index} style={[styles.slot, { width: `${100 / cols}%` }]}>
          {cell.kana !== '' && <Cell {...cell} isStacked={cols > 3} isMeant={isMeant(cell.kana)} />}
        </View>
      ))}
    </View>
  )
}

type CellProps = KanaCell & { isStacked: boolean; isMeant: boolean }

function Cell({ kana, keys, isStacked, isMeant }: CellProps) {
  const { c } = useTheme()
  const color = (usual: ColorToken): ColorToken => (isMeant ? 'onPrimary' : usual)
  return (
    <View
      accessible
      aria-label={useSpoken(`${kana} 按 ${keys}`)}
      style={[
        isStacked ? styles.stacked : styles.sideBySide,
        { backgroundColor: isMeant ? c.primary : c.panel },
      ]}
    >
      <TaText
        raw
        wrap="nowrap"
        style={{ ...plain('jp', isStacked ? 18 : 17, 600), color: color('text') }}
      >
        {kana}
      </TaText>
      <TaText wrap="nowrap" style={{ ...plain('mono', 12), color: color('text2') }}>
        {keys}
      </TaText>
    </View>
  )
}

/** Changes to the phone's Japanese keyboard. */
const KeyboardRow = ({ system, toggle }: KeyboardChoice) => (
  <Panel style={styles.keyboard}>
    <SettingRow
      icon="keyboard"
      label="用系统日文输入法"
      toggle={{ on: system, tap: { label: '用系统日文输入法', onPress: toggle } }}
    />
  </Panel>
)

const CELL_GAP = 6

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  content: { gap: 16, paddingHorizontal: 16 },
  unit: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    minHeight: 72,
    paddingHorizontal: 20,
    borderRadius: 16,
  },
  note: { flex: 1 },
  weak: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  chip: {
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 40,
    height: 32,
    paddingHorizontal: 10,
    borderRadius: 16,
  },
  table: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: CELL_GAP,
    marginHorizontal: -CELL_GAP / 2,
  },
  slot: { paddingHorizontal: CELL_GAP / 2 },
  stacked: { alignItems: 'center', justifyContent: 'center', gap: 2, height: 54, borderRadius: 10 },
  sideBySide: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    height: 48,
    borderRadius: 10,
  },
  keyboard: { marginTop: 16 },
})
