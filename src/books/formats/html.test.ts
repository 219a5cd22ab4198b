import { expect, it } from 'vitest'
import { withReading } from '@/analysis/articles/inline-readings'
import { htmlToBookText } from './html'

it.each([
  ['<p>港の\n朝</p><p>市場</p>', '港の 朝\n\n市場'],
  ['<div>港の朝<br/>　市場</div>と<div>駅</div>', '港の朝\n\n市場\n\nと\n\n駅'],
  ['<blockquote>朝だ<p>祖母</p></blockquote>', '朝だ\n\n祖母'],
  ['<h2 class="x">第一章<br/><span>市場</span></h2><h5>一</h5>', '§§第一章 市場\n\n一'],
  ['<h2><p>市場</p></h2>', '市場'],
  [
    '<ruby>港<rp>（</rp><rt>みなと</rt><rp>）</rp></ruby>の朝',
    `${withReading('港', 'みなと')}の朝`,
  ],
  ['<head><title/><script src="x"/></head><body><nav><a>目次</a></nav>朝<svg/></body>', '朝'],
])('reads %j', (markup, text) => {
  expect(htmlToBookText(markup)).toBe(text)
})
