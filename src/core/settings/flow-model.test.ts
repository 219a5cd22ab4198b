import { expect, it } from 'vitest'
import {
  cleanFlow,
  cleanFlowState,
  cleanStep,
  copyFlow,
  DEFAULT_FLOW_STATE,
  type Flow,
  flowSummary,
  freshFlow,
  PRESET_FLOWS,
  removeFlow,
  replaceFlow,
  stepDetail,
} from './flow-model'

const listen = { kind: 'listen', plays: 1, subs: 'jp' } as const
const practice = { kind: 'practice' } as const
const dictation = { kind: 'dictation' } as const
const flow = (id: string, name = id): Flow => ({ id, name, steps: [listen] })

it.each([
  [{ ...listen, plays: 10 }, '{"kind":"listen","plays":10,"subs":"jp"}'],
  [{ ...listen, plays: 11 }, 'null'],
  [{ ...listen, plays: 0 }, 'null'],
  [{ ...listen, plays: 2.5 }, 'null'],
  [{ ...listen, plays: '2' }, 'null'],
  [{ ...listen, subs: 'zh' }, 'null'],
  [{ ...listen, rate: 0.8 }, '{"kind":"listen","plays":1,"subs":"jp"}'],
  [
    { rate: 0.5, x: 1, subs: 'jp', plays: 1, kind: 'listen' },
    '{"kind":"listen","plays":1,"subs":"jp","rate":0.5}',
  ],
  [
    { kind: 'read', times: 5, pauseSec: 20, subs: 'both' },
    '{"kind":"read","times":5,"pauseSec":20,"subs":"both"}',
  ],
  [{ kind: 'read', times: 5, pauseSec: 21, subs: 'both' }, 'null'],
  [{ kind: 'read', times: 6, pauseSec: 2, subs: 'both' }, 'null'],
  [{ kind: 'shadow', times: 3, subs: 'none' }, '{"kind":"shadow","times":3,"subs":"none"}'],
  [{ kind: 'shadow', times: 4, subs: 'none' }, 'null'],
  [{ kind: 'practice', subs: 'jp' }, '{"kind":"practice"}'],
  [{ kind: 'sing' }, 'null'],
  [null, 'null'],
])('reads the step %j as %s', (stored, step) => {
  expect(JSON.stringify(cleanStep(stored))).toBe(step)
})

it.each([
  [
    'keeps the last final step, at the end',
    { steps: [practice, listen, dictation] },
    [listen, dictation],
  ],
  ['moves a final step to the end', { steps: [dictation, listen] }, [listen, dictation]],
  ['drops a broken step', { steps: [{ kind: 'sing' }, listen] }, [listen]],
  ['rejects seven steps, including final ones', { steps: Array(7).fill(practice) }, undefined],
  ['rejects a flow without a valid step', { steps: [{ kind: 'sing' }] }, undefined],
  ['rejects a blank name', { name: '\u3000 ' }, undefined],
  ['rejects a long name', { name: 'x'.repeat(21) }, undefined],
  ['rejects an empty id', { id: '' }, undefined],
  ['rejects a long id', { id: 'x'.repeat(65) }, undefined],
])('%s', (_, change, steps) => {
  expect(cleanFlow({ ...flow('a'), ...change })?.steps).toEqual(steps)
})

it('trims a name', () => {
  expect(cleanFlow(flow('a', `\u3000${'x'.repeat(20)}\n`))?.name).toBe('x'.repeat(20))
})

it.each([
  ['nothing stored', null, DEFAULT_FLOW_STATE],
  ['something other than a list', { flows: {} }, DEFAULT_FLOW_STATE],
  ['only broken flows', { flows: [1] }, DEFAULT_FLOW_STATE],
  ['an empty list', { flows: [], activeId: 'a' }, { flows: [], activeId: '' }],
  [
    'a duplicate id',
    { flows: [flow('a', 'one'), flow('b'), flow('a', 'two')], activeId: 'b' },
    { flows: [flow('a', 'one'), flow('b')], activeId: 'b' },
  ],
])('reads %s', (_, stored, state) => {
  expect(cleanFlowState(stored)).toEqual(state)
})

it('keeps at most twelve flows', () => {
  const flows = Array.from({ length: 13 }, (_, i) => flow(`f${i}`))
  expect(cleanFlowState({ flows, activeId: 'f12' })).toEqual({
    flows: flows.slice(0, 12),
    activeId: 'f0',
  })
})

it('describes steps and flows', () => {
  expect(PRESET_FLOWS.slice(0, 2).map(flowSummary)).toEqual([
    '听 5 遍（只原文）→听 1 遍（原文 + 中文）→练习',
    '听 3 遍（只原文）→朗读 2 遍（停 5 秒 · 原文 + 中文）',
  ])
  const slowRead = { kind: 'read', times: 2, pauseSec: 5, subs: 'none', rate: 0.75 } as const
  expect(stepDetail(slowRead)).toBe('朗读 2 遍 · 0.75× · 每遍停 5 秒 · 无字幕')
  expect(flowSummary({ ...flow('a'), steps: [slowRead, dictation] })).toBe(
    '朗读 2 遍（停 5 秒 · 0.75× · 无字幕）→听写',
  )
  expect([practice, { ...listen, rate: 0.5 } as const].map(stepDetail)).toEqual([
    '练习打字（最后一步）',
    '听 1 遍 · 0.5× · 只原文',
  ])
})

it('names new flows and copies', () => {
  expect(freshFlow([]).name).toBe('新学习流')
  expect(freshFlow([flow('a', '新学习流'), flow('b', '新学习流 2')]).name).toBe('新学习流 3')
  expect(copyFlow(flow('a', 'x'.repeat(20))).name).toBe(`${'x'.repeat(17)} 副本`)
  expect(copyFlow(flow('a', `${'x'.repeat(16)}🎧yy`)).name).toBe(`${'x'.repeat(16)} 副本`)
})

it('replaces and removes flows', () => {
  const state = { flows: [flow('a'), flow('b'), flow('c')], activeId: 'b' }
  expect(replaceFlow(state, flow('b', 'new')).flows.map(({ name }) => name)).toEqual([
    'a',
    'new',
    'c',
  ])
  expect(replaceFlow(state, flow('d')).flows).toHaveLength(4)
  expect(removeFlow(state, 'b')).toEqual({ flows: [flow('a'), flow('c')], activeId: 'a' })
  expect(removeFlow({ flows: [flow('a')], activeId: 'a' }, 'a')).toEqual({
    flows: [],
    activeId: '',
  })
  expect(removeFlow(state, 'x')).toBe(state)
})
