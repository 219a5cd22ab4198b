import { beforeEach, expect, it, vi } from 'vitest'
import { http } from '@/platform/http'
import type { HttpFetch } from '@/platform/http/types'
import { connectToWorld } from '../../../tests/world/unit-network'
import { createAiClient } from './client'
import { createExplainer } from './explainer'
import { markedParts } from './marked-parts'
import type { AiAsk } from './types'

const network = await connectToWorld()

/** Requests go to the service that the test world simulates. */
const fetch: HttpFetch = (path, options) => http.fetch(`https://explainer.example${path}`, options)

const ask = (text: string, more?: Partial<AiAsk>): AiAsk => ({
  text,
  lang: 'ja',
  target: 'zh-Hans',
  ...more,
})

let token: string | null
let savedAnswers: string | null

const open = () =>
  createExplainer({
    client: createAiClient({ fetch, token: async () => token }),
    savedAnswers,
    saveAnswers: answers => {
      savedAnswers = answers
    },
  })

beforeEach(() => {
  token = 'token'
  savedAnswers = null
  network.isDown = false
  network.log = []
})

it('explains a line with its neighbours as context, and caches the answer across sessions', async () => {
  const line = ask('ほんまに行くんや。', { before: 'ね。', after: 'え？' })
  const explainer = open()
  await explainer.explain(line)
  const done = {
    status: 'done',
    feedback: 'idle',
    answer: {
      meaning: '“ね。”和“え？”之间说的是“ほんまに行くんや。”。',
      points: [{ text: 'ほんま' }, { text: 'この行にない' }],
    },
  }
  expect(explainer.get()).toMatchObject(done)
  network.isDown = true
  const later = open()
  await later.explain(line)
  expect(later.get()).toMatchObject(done)
})

it.each([
  ['長すぎる', 'bad-request'],
  ['期限切れ', 'signed-out'],
  ['言えない', 'refused'],
  ['壊れた', 'failed'],
  ['混んでいる', 'failed'],
  ['休み', 'off'],
])('explaining %s fails with the code %s', async (text, code) => {
  const explainer = open()
  await explainer.explain(ask(text))
  expect(explainer.get()).toMatchObject({ status: 'error', code })
})

it('sends nothing without a token, and nothing for a while after the service was off', async () => {
  const explainer = open()
  const codeOf = async (text: string) => {
    await explainer.explain(ask(text))
    const state = explainer.get()
    return state.status === 'error' ? state.code : state.status
  }
  token = null
  expect(await codeOf('あ')).toBe('signed-out')
  expect(network.log).toEqual([])
  token = 'token'
  network.isDown = true
  expect(await codeOf('あ')).toBe('offline')
  network.isDown = false
  expect(await codeOf('休み')).toBe('off')
  vi.useFakeTimers({ toFake: ['Date'] })
  expect(await codeOf('あ')).toBe('off')
  vi.setSystemTime(Date.now() + 600_001)
  expect(await codeOf('あ')).toBe('done')
  vi.useRealTimers()
})

it('drops an answer that arrives after the sheet was closed', async () => {
  const explainer = open()
  const explaining = explainer.explain(ask('あ'))
  explainer.close()
  await explaining
  expect(explainer.get()).toEqual({ status: 'idle' })
})

it('evicts the oldest answer from a full cache, and skips malformed ones', async () => {
  const answer = { id: '1', meaning: '', points: [], nuance: '' }
  const old = Array.from({ length: 300 }, (_, i) => [`ja|zh-Hans|${i}`, answer])
  savedAnswers = JSON.stringify([...old, 'broken', ['ja|zh-Hans|x', { id: 1 }]])
  const explainer = open()
  await explainer.explain(ask('0'))
  await explainer.explain(ask('new'))
  const keys = (JSON.parse(savedAnswers) as [string][]).map(([key]) => key.split('|')[2])
  expect([keys.length, keys[0], keys.at(-1)]).toEqual([300, '1', 'new'])
})

it('reports a wrong answer only once, but can retry after a failure', async () => {
  const explainer = open()
  const feedback = () => {
    const state = explainer.get()
    return state.status === 'done' && state.feedback
  }
  await explainer.explain(ask('あ'))
  explainer.pick()
  expect(feedback()).toBe('picking')
  network.isDown = true
  await explainer.report('其他')
  expect(feedback()).toBe('failed')
  network.isDown = false
  explainer.pick()
  network.log = []
  await Promise.all([explainer.report('其他'), explainer.report()])
  await explainer.report()
  expect(feedback()).toBe('sent')
  expect(network.log).toEqual(['200 https://explainer.example/ai/v1/feedback'])
})

it.each([
  ['あいうえお', ['うえ', ' あ '], '[あ]い[うえ]お'],
  ['ああい', ['あ', 'あ', 'あい', '', 'か'], '[あ][あい]'],
  ['あい', [], 'あい'],
])('splits %s around the parts %j', (text, parts, marked) => {
  const shown = markedParts(text, parts).map(({ text, isMarked }) =>
    isMarked ? `[${text}]` : text,
  )
  expect(shown.join('')).toBe(marked)
})
