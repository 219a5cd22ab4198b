import { createMultibyteEncoder } from '@exodus/bytes/multi-byte.js'
import { showFeed } from './feed'
import { file, serve } from './file'
import type { Sites } from './world'

// A magazine whose articles have the kinds of layout found on the web.

const html = (body: string) => serve(Buffer.from(body), 'text/html; charset=utf-8')

const MARKET = [
  'President Mori opened the fish market at four in the morning.',
  'Prices were low, and the first buyers came by bicycle.',
  'Share prices mean nothing here, she said, but fresh tuna does.',
  'Related shops along the pier sell tea, rope and second-hand boots.',
  'Why not stay for breakfast?',
  'We did.',
]

/**
 * A page from the days of table layouts, without the outer tags. Only its `<meta>` tag names the
 * encoding.
 */
const LIGHTHOUSE = `<meta http-equiv="Content-Type" content="text/html; charset=EUC-JP">
<title>灯台守の一日</title>
<table><tr><td><font size="2"><a href="/">戻る</a></font></td></tr><tr><td>
${'灯台守は毎晩、階段を百二十段のぼる。上に着くと、まず窓を拭き、それから灯りをともす。<br><br>'.repeat(4)}
${'海が静かな夜は、遠い町の灯りまで見えるという。船が来ると、手を振ることもある。<br><br>'.repeat(3)}
</td></tr></table>`

const FEED = showFeed({ title: '海辺マガジン', home: 'https://magazine.example/' }, [
  ...['sea/typhoon', 'drafts/typhoon'].map(
    path => `<item><title>台風の朝、港町で</title><link>https://magazine.example/${path}</link>
    <guid>${path}</guid><description>台風が近づく朝、港には…</description></item>`,
  ),
  '<item><link>https://magazine.example/members</link><description>題のない知らせ。</description></item>',
])

export const articles: Sites = {
  /** A feed that contains only the beginnings of its articles. */
  'magazine.example/feed.xml': serve(Buffer.from(FEED), 'application/rss+xml; charset=utf-8'),
  'magazine.example/robots.txt': serve(
    Buffer.from('User-agent: *\nDisallow:\n\nUser-agent: Tavolin\nDisallow: /drafts/\n'),
    'text/plain',
  ),
  'magazine.example/sea/typhoon': file('typhoon.html', 'text/html; charset=utf-8'),
  'magazine.example/sea/photos/harbour%201.jpg': file(
    '../../../assets/art/thumb_tokyo-week-358x201.png',
    'image/png',
  ),
  'magazine.example/market': html(
    `<html><head><title>The market</title></head><body><div><h1>The market</h1>
    ${MARKET.map(line => `<p>${line}</p>`).join('')}</div></body></html>`,
  ),
  'magazine.example/lighthouse': serve(
    Buffer.from(createMultibyteEncoder('euc-jp')(LIGHTHOUSE)),
    'text/html',
  ),
  'magazine.example/members': html(
    '<html><body><h1>会員だけの話</h1><p>続きは会員だけが読めます。</p><form><input></form></body></html>',
  ),
  'magazine.example/drafts/typhoon': file('typhoon.html', 'text/html; charset=utf-8'),
}
