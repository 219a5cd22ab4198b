const TITLE = '坂の上の小さなパン屋'
const PARAGRAPHS = [
  '駅から坂を十五分ほど上ると、赤い屋根のパン屋が見えてくる。店を開けるのは朝の六時で、そのころにはもう二、三人が並んでいる。',
  '店主の原さんは、もともと町の郵便局で働いていた。毎朝この坂を自転車で上りながら、ここで焼きたてのパンが買えたらいいのにと思っていたそうだ。',
  '最初の冬は、ほとんど売れなかった。雪の日には一日に四人しか来なかったこともある。それでも原さんは、決まった時間に窯に火を入れた。',
  '春になると、散歩の途中で寄る人が増えた。いちばん人気があるのは、地元の牛乳で作る丸いパンだ。昼前にはいつも棚が空になる。',
  '「大きくするつもりはありません」と原さんは笑う。明日もまた、坂の上で窯に火が入る。',
]
const FIRST = '駅から坂を十五分ほど上ると、赤い屋根のパン屋が見えてくる。'
const LAST = '明日もまた、坂の上で窯に火が入る。'

const COMMENTS = [
  '先週行ってみたら、もう売り切れでした。',
  '丸いパンは朝早く行かないと買えませんよ。',
  '坂がきついけれど、その分おいしく感じます。',
]
const MORE = ['港の食堂が三十年で閉店', '山の図書館に猫が来た日', '夜だけ開く花屋を訪ねて']

const MENU =
  '<a href="/">ホーム</a> <a href="/news">ニュース</a> <a href="/about">この町について</a>'
const RULES = '<a href="/terms">利用規約</a> <a href="/contact">お問い合わせ</a>'

const inEach = (tag: string, texts: readonly string[]) =>
  texts.map(text => `<${tag}>${text}</${tag}>`).join('\n')

const page = (body: string) =>
  `<!doctype html><html lang="ja"><head><title>${TITLE}</title></head><body>${body}</body></html>`

export type ArticleSample = {
  layout: string
  html: string
  title: string
  first: string
  last: string
  /** Text around the article that the extraction must drop. */
  absent: readonly string[]
}

const sample = (layout: string, body: string, absent: readonly string[] = []): ArticleSample => ({
  layout,
  html: page(body),
  title: TITLE,
  first: FIRST,
  last: LAST,
  absent: ['ホーム', '利用規約', ...absent],
})

/** One article in different page layouts. */
export const ARTICLE_SAMPLES: readonly ArticleSample[] = [
  sample(
    '正文包在 article 里',
    `<header><nav>${MENU}</nav></header>
    <main><article><h1>${TITLE}</h1>${inEach('p', PARAGRAPHS)}</article></main>
    <footer>${RULES}</footer>`,
  ),
  sample(
    '只用 div 排版，没有语义标签',
    `<div class="top">${MENU}</div>
    <div class="box"><h1>${TITLE}</h1><div class="text">${inEach('div', PARAGRAPHS)}</div></div>
    <div class="bottom">${RULES}</div>`,
  ),
  sample(
    '正文下面有一长串评论和推荐链接',
    `<nav>${MENU}</nav>
    <div class="entry"><h1>${TITLE}</h1>${inEach('p', PARAGRAPHS)}</div>
    <div class="comments"><h2>みんなの声</h2><ul>${inEach('li', [...COMMENTS, ...COMMENTS])}</ul></div>
    <div class="related"><h2>あわせて読みたい</h2><ul>${inEach(
      'li',
      MORE.map(title => `<a href="/a">${title}</a>`),
    )}</ul></div>
    <footer>${RULES}</footer>`,
    ['みんなの声', COMMENTS[0]!, 'あわせて読みたい', MORE[0]!],
  ),
]
