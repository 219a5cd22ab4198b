import { expect, it } from 'vitest'
import { linkInText } from './link-in-text'

it.each([
  [' https://a.example/Feed ', 'https://a.example/Feed'],
  ['https://a.example/記事/1', 'https://a.example/記事/1'],
  ['feed:a.example/rss', 'feed:a.example/rss'],
  ['@sakanomachi', '@sakanomachi'],
  ['www.radio.fm', 'https://www.radio.fm'],
  ['abc.net.au', 'https://abc.net.au'],
  ['www.a.example', 'https://www.a.example'],
  ['a.example/rss?of=1', 'https://a.example/rss?of=1'],
  [
    '推荐你听「海」 https://www.xiaoyuzhoufm.com/episode/6f1a?s=1',
    'https://www.xiaoyuzhoufm.com/episode/6f1a?s=1',
  ],
  ['听听这个：https://a.example/1，很好听', 'https://a.example/1'],
  ['看 https://a.example/1复制这段话', 'https://a.example/1'],
  ['Listen (https://a.example/1).', 'https://a.example/1'],
  ['海の話\nhttps://a.example/1\nhttps://b.example/2', 'https://a.example/1'],
  ['Mr.Children', null],
  ['Node.js', null],
  ['1.5', null],
  ['AC/DC', null],
  ['a.example 海', null],
  ['https://', null],
  ['podcast', null],
  ['', null],
])('finds in "%s" the link %s', (text, link) => {
  expect(linkInText(text)).toBe(link)
})
