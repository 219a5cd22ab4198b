import { expect, it } from 'vitest'
import { itemKeyOf, lineKey, parseLineKey, sourceKeyOf, withoutTrackers } from './keys'

it.each([
  ['https://example.com/feed', undefined, 'rss:https://example.com/feed'],
  ['http://Example.com:80/feed/#latest', '', 'rss:https://example.com/feed'],
  ['https://www.example.com/', undefined, 'rss:https://www.example.com'],
  [
    'https://me:secret@example.com/feed/?show=1&b=%26',
    null,
    'rss:https://example.com/feed?show=1&b=%26',
  ],
  ['https://example.com/ポッド', undefined, 'rss:https://example.com/%E3%83%9D%E3%83%83%E3%83%89'],
  ['https://example.com/feed', '917393e3', 'podcast:917393e3'],
  ['no address', undefined, 'rss:no address'],
])('keys the feed %s with GUID %s as %s', (url, guid, key) => {
  expect(sourceKeyOf(url, guid)).toBe(key)
})

it.each([
  ['https://cdn.example.com/a.mp3?session=1', 'https://cdn.example.com/a.mp3'],
  ['http://cdn.example.com/a.mp3', 'http://cdn.example.com/a.mp3'],
  ['http://dts.podtrac.com/redirect.mp3/cdn.example.com/a.mp3', 'https://cdn.example.com/a.mp3'],
  [
    'https://www.podtrac.com/pts/redirect.mp3/pdst.fm/e/chtbl.com/track/AB12/cdn.example.com/a.mp3?x=1',
    'https://cdn.example.com/a.mp3',
  ],
  [
    'https://op3.dev/e,pg=1-2/https://mgln.ai/e/7/cdn.example.com/a.mp3',
    'https://cdn.example.com/a.mp3',
  ],
  ['https://pdst.fm.example.com/e/a.mp3', 'https://pdst.fm.example.com/e/a.mp3'],
  ['https://PDST.fm/e/cdn.example.com/a.mp3', 'https://PDST.fm/e/cdn.example.com/a.mp3'],
])('reduces %s to %s', (url, bare) => {
  expect(withoutTrackers(url)).toBe(bare)
})

it.each([
  [{ guid: 'tag:1#2', audioUrl: 'https://a.example/1.mp3' }, 'S#tag:1#2'],
  [
    { guid: '', audioUrl: 'https://a.example/1.mp3?t=9', publishedAt: 5 },
    'S#https://a.example/1.mp3@5',
  ],
  [{ link: 'https://a.example/?p=1', title: 'One', publishedAt: 5 }, 'S#https://a.example/?p=1@5'],
  [{ link: '', title: 'One' }, 'S#@0'],
  [{ title: 'One' }, 'S#One@0'],
])('keys the item %j as %s', (item, key) => {
  expect(itemKeyOf('S', item)).toBe(key)
})

it('keys lines by sentence or by time', () => {
  expect(lineKey('S#1', { sentence: 0 })).toBe('S#1:s0')
  expect(lineKey('S#1', { startMs: 830 })).toBe('S#1:830')
})

it.each([
  ['rss:https://a.example/feed#1:s3', { sentence: 3 }],
  ['rss:https://a.example/feed#1:830', { startMs: 830 }],
])('reads the key %s back', (key, position) => {
  expect(parseLineKey(key)).toEqual({ itemKey: 'rss:https://a.example/feed#1', position })
})

it.each(['ep128', ':86', 'ep128:8.6', 'ep128:'])('does not parse %s as a line key', key => {
  expect(parseLineKey(key)).toBeNull()
})
