import { table } from '../rows'
import { transcript } from '../transcript'

/** The captions of a video as a transcript. */
export const H23b = table(() => ({
  controls: transcript({
    explanation: 'H55',
    player: 'H55',
    lines: [
      ['かいしゃから、かえって きました。', 60],
      ['さて、れいぞうこを あけます。', 60],
      ['はい、このとおり。', 44],
      ['これいじょう、なにも はいりません。', 60],
      ['きのう スーパーで めっちゃ かいすぎちゃって、れいぞうこ パンパンなんだよね。', 92],
      ['とくに、これ。', 44],
      ['この こんにゃく、いつのだろう。', 44],
      ['とりあえず、カレーに します。', 44],
      ['カレーなら、だいたい なんとか なります。', 44],
    ],
  }),
  ellipsis: ['東京ひとり暮らしの一週間'],
}))
