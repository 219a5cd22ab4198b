import { expect, it } from 'vitest'
import {
  addEnd,
  addNext,
  advance,
  back,
  dropKeys,
  durationText,
  EMPTY_QUEUE,
  jump,
  move,
  PLAYED_MAX,
  type Queue,
  type QueueEntry,
  remove,
  restore,
  touch,
} from './queue-model'

const entry = (key: string): QueueEntry => ({
  kind: 'episode',
  key,
  title: key,
  sourceTitle: '',
  image: null,
  durationSec: null,
})

/** "now | next | played", each item a letter. */
function queue(text: string): Queue {
  const [now = '', next = '', played = ''] = text.split('|').map(part => [...part.trim()])
  return {
    ...EMPTY_QUEUE,
    now: now[0] ? entry(now[0]) : null,
    next: [...next].map(entry),
    played: [...played].map(entry),
  }
}

const asText = ({ now, next, played }: Queue) =>
  [now ? [now] : [], next, played].map(part => part.map(({ key }) => key).join('')).join('|')

it.each<[string, string, (q: Queue) => Queue, string]>([
  ['puts an entry first', 'a|bc|d', q => addNext(q, entry('c')), 'a|cb|d'],
  ['puts an entry last, out of what was played', 'a|bc|d', q => addEnd(q, entry('d')), 'a|bcd|'],
  ['removes an entry', 'a|bc|d', q => remove(q, 'c'), 'a|b|d'],
  ['drops items, the playing one too', 'a|bc|d', q => dropKeys(q, ['a', 'd']), '|bc|'],
  ['moves an entry past the end', 'a|bcd|', q => move(q, 0, 99), 'a|cdb|'],
  ['advances', 'a|bc|d', advance, 'b|c|ad'],
  ['advances from an item outside the queue', '|bc|d', q => advance(q, entry('x')), 'b|c|xd'],
  ['advances to an item that is already playing', '|bc|d', q => advance(q, entry('b')), 'b|c|d'],
  ['advances from an item that is also upcoming', '|bx|d', q => advance(q, entry('x')), 'b|x|d'],
  ['goes back', 'a|bc|de', back, 'd|abc|e'],
  ['jumps ahead', 'a|bcd|e', q => jump(q, 'c'), 'c|bd|ae'],
  ['jumps back', 'a|b|ce', q => jump(q, 'c'), 'c|b|ae'],
  ['follows an item in the queue', 'a|b|c', q => touch(q, 'b'), 'b||ac'],
  ["follows an item that it doesn't hold", 'a|b|c', q => touch(q, 'x'), '|b|ac'],
])('%s: %s', (_, before, change, after) => {
  expect(asText(change(queue(before)))).toBe(after)
})

it.each<[string, (q: Queue) => Queue]>([
  ['adding the playing item', q => addNext(q, entry('a'))],
  ["moving what isn't there", q => move(q, 5, 0)],
  ["removing what isn't there", q => remove(q, 'x')],
  ["dropping what isn't there", q => dropKeys(q, ['x'])],
  ['jumping to the playing item', q => jump(q, 'a')],
  ['touching the playing item', q => touch(q, 'a')],
])('%s returns the same object', (_, change) => {
  const q = queue('a|bc|')
  expect(change(q)).toBe(q)
})

it('limits the number of played items', () => {
  const played = Array.from({ length: PLAYED_MAX }, (_, i) => entry(`${i}`))
  const q = advance({ ...queue('a|b|'), played })
  expect([q.played.length, q.played[0]?.key, q.played.at(-1)?.key]).toEqual([50, 'a', '48'])
})

it.each([
  [20, '约 1 分'],
  [3600, '约 1 小时'],
  [5400, '约 1 小时 30 分'],
])('shows %d s as %s', (sec, text) => {
  expect(durationText(sec)).toBe(text)
})

it('restores the readable part of a stored queue', () => {
  const q = queue('a|bc|d')
  expect(restore(JSON.parse(JSON.stringify(q)))).toEqual(q)
  for (const value of [null, 'x', []]) expect(restore(value)).toEqual(EMPTY_QUEUE)
  const broken = { now: { ...entry('a'), kind: 'article' }, next: [entry('b'), null, { key: 1 }] }
  expect(asText(restore(broken))).toBe('|b|')
  const twice = { now: entry('a'), next: [entry('a'), entry('b')] }
  expect(asText(restore(twice))).toBe('a|b|')
  expect(restore({ autoNext: 0, prepAhead: false })).toMatchObject({
    autoNext: true,
    prepAhead: false,
  })
})
