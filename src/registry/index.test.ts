import { expect, it, vi } from 'vitest'
import { HAS_MINI_PLAYER, HAS_TAB_BAR, SCREEN_CODES, type ScreenCode } from '@/nav/codes'
import { OPS } from '@/nav/follow-control'
import { entryOf } from '@/nav/screen-registry'
import { BAR_KEYS, CONTROLS, MINI_KEYS, OTHER, OVERLAY_ON } from '.'
import type { ControlEntry, OtherEntry } from './types'

vi.mock('@/nav/app-router')

const isCode = (code: ScreenCode | null) => code !== null && SCREEN_CODES.includes(code)

function deedFaults(row: ControlEntry | OtherEntry) {
  const needsAction = row.kind === 'undrawn' || row.kind === 'system'
  return [
    row.kind === 'go' && !isCode(row.target) && 'leads to no screen',
    row.kind !== 'go' && row.target && 'has a target, but does not go there',
    row.kind === 'system' && !row.call && 'does not say what the phone should do',
    row.kind !== 'system' && row.call && 'has a call that nothing makes',
    needsAction && !row.action && 'has nothing to tell when it is not built',
  ]
}

/** Names and numbers of the demo world, and what changes while it is used. */
const TELLS_OF_DEMO = /[ぁ-ヶ#@×]|第 \d|：\d|^(暂停|继续播放|收藏这句|已收藏)$/

function controlFaults(code: ScreenCode, row: ControlEntry) {
  return [
    ...deedFaults(row),
    !row.label && 'has no label',
    row.labelFrom === 'aria' && TELLS_OF_DEMO.test(row.label) && 'reads the demo out to users',
    row.input && row.kind !== 'state' && 'takes input that nothing handles',
    row.placeholder && row.input !== 'text' && 'has a placeholder without a text input',
    row.target === code && 'leads to where the user is',
    row.kind === 'covered' && !OVERLAY_ON[code] && 'is covered, but nothing lies over it',
    row.kind !== 'go' && OPS[`${code}.${row.index}`] && 'has its own way to go, but goes nowhere',
  ]
}

// The names also show when rows were moved and the slots were not.
const SLOT_LABELS = {
  'tab.today': '今天',
  'tab.subs': '订阅',
  'tab.saved': '收藏',
  'tab.search': '搜索',
  'mini.toggle': '暂停',
  'mini.open': '打开随身听',
}

function slotFaults(code: ScreenCode, controls: readonly ControlEntry[]) {
  const bar = Object.entries(BAR_KEYS[code])
  const mini = Object.entries(MINI_KEYS[code])
  return [
    bar.length !== (HAS_TAB_BAR.has(code) ? 4 : 0) && 'has another bottom bar than its page',
    mini.length !== (HAS_MINI_PLAYER.has(code) ? 2 : 0) && 'has another mini player than its page',
    ...[...bar, ...mini].map(
      ([slot, index]) =>
        controls[index]?.label !== SLOT_LABELS[slot as keyof typeof SLOT_LABELS] &&
        `has another control at ${slot}`,
    ),
  ]
}

/** Screens reach a control by its one name: a key of theirs, or its place in what lies below. */
function nameFaults(code: ScreenCode, controls: readonly ControlEntry[]) {
  const { keys } = entryOf(code)
  const names = [keys, BAR_KEYS[code], MINI_KEYS[code]].flatMap(part => Object.entries(part ?? {}))
  // No screen draws a code without keys.
  const reached = Object.keys(keys).length > 0 ? controls : []
  return [
    ...names.map(([name, index]) => !controls[index] && `has no control for ${name}`),
    ...reached.map(({ index }) => {
      const own = names.filter(name => name[1] === index).map(([name]) => name)
      return own.length !== 1 && `calls control ${index} ${own.join(' and ') || 'nothing'}`
    }),
  ]
}

function overlayFaults(code: ScreenCode, controls: readonly ControlEntry[]) {
  const overlay = OVERLAY_ON[code]
  if (!overlay) return []
  const { on, modal } = overlay
  const { keys } = entryOf(code)
  const shared = Object.keys(entryOf(on).keys).filter(key => Object.hasOwn(keys, key))
  return [
    OVERLAY_ON[on] && `lies over ${on}, which is an overlay itself`,
    // Else the page would go on working under the sheet.
    ...shared.map(
      key => modal && controls[keys[key]!]?.kind !== 'covered' && `leaves ${key} of ${on} in reach`,
    ),
  ]
}

it('finds no contradiction in any table', () => {
  const faults: string[] = []
  const note = (where: string, found: unknown[]) =>
    faults.push(...found.filter(Boolean).map(fault => `${where} ${fault}`))

  for (const code of SCREEN_CODES) {
    const controls = CONTROLS[code]
    controls.forEach((row, place) => {
      note(`${code}.${row.index}`, controlFaults(code, row))
      note(`${code}.${row.index}`, [row.index !== place && `stands at place ${place}`])
    })
    OTHER[code].forEach((row, place) => {
      note(`${code}.ot${row.n}`, deedFaults(row))
      note(`${code}.ot${row.n}`, [row.n !== place && `stands at place ${place}`])
    })
    note(code, slotFaults(code, controls))
    note(code, nameFaults(code, controls))
    note(code, overlayFaults(code, controls))
  }
  expect(faults).toEqual([])
})
