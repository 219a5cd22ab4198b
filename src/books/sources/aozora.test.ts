import { beforeAll, expect, it } from 'vitest'
import { withReading } from '@/analysis/articles/inline-readings'
import { aozoraText } from './aozora'
import { toChapters } from './chapters'
import { loadGaiji } from './gaiji'

beforeAll(loadGaiji)

const note = (text: string) => `<span class="notes">［＃${text}］</span>`
const ruby = (word: string, reading: string) =>
  `<ruby><rb>${word}</rb><rp>（</rp><rt>${reading}</rt><rp>）</rp></ruby>`
const page = (text: string) =>
  `<div class="main_text"><br />\n${text}</div>
<div class="bibliographical_information"><hr />底本：「雪」ある文庫<br /></div>`

const parasOf = (text: string) => toChapters(aozoraText(page(text)), '雪')[0]?.paras

it.each([
  [`雪が降った。<br />\n${note('改ページ')}<br />\n夜。<br />`, ['雪が降った。', '夜。']],
  [`私に${note('「私に」は底本では「私は」')}わかる。`, ['私にわかる。']],
  [
    `${ruby('虚無僧', 'こもそう')}${note('ルビの「こもそう」は底本では「こむそう」')}が来た。`,
    [`${withReading('虚無僧', 'こもそう')}が来た。`],
  ],
  [
    `${ruby('惻※', 'そくいん')}${note('「隱」の「こざとへん」に代えて「りっしんべん」、U+61DA、487-14')}の情`,
    [`${withReading('惻懚', 'そくいん')}の情`],
  ],
  [
    `※${note('「特のへん＋廴＋聿」、第3水準1-87-71')}陀多${note('「陀多」はママ')}は見た。`,
    ['犍陀多は見た。'],
  ],
  [`僕※${note('小書き平仮名ん、168-12')}とこへ来た。`, ['僕んとこへ来た。']],
  [`流血※${note('感嘆符三つ、626-10')}`, ['流血！！！']],
  [
    `※${note('「口＋某」、12-3')}と${ruby('言', 'い')}う。※印`,
    [`〓と${withReading('言', 'い')}う。※印`],
  ],
])("strips the library's notes from %s", (text, paras) => {
  expect(parasOf(text)).toEqual(paras)
})

it('makes a chapter of each witness under their name', () => {
  const heading = (name: string) =>
    `<div class="jisage_5" style="margin-left: 5em"><h4 class="naka-midashi"><a class="midashi_anchor" id="midashi10">${name}</a></h4></div>\n`
  const text = [
    heading(`検非違使に問われたる${ruby('木樵', 'きこ')}りの物語`) +
      '　さようでございます。<br />\n',
    `${heading('検非違使に問われたる旅法師の物語')}　あの男には、昨日遇って居ります。<br />\n`,
    `${heading('多襄丸の白状')}　あの男を殺したのはわたしです。<br />\n`,
  ].join('<br />\n')
  expect(toChapters(aozoraText(page(text)), '藪の中')).toEqual([
    { title: '検非違使に問われたる木樵りの物語', paras: ['さようでございます。'] },
    { title: '検非違使に問われたる旅法師の物語', paras: ['あの男には、昨日遇って居ります。'] },
    { title: '多襄丸の白状', paras: ['あの男を殺したのはわたしです。'] },
  ])
})
