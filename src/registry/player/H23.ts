import { table } from '../rows'
import { EPISODE } from '../samples'
import { transcript } from '../transcript'

/** The transcript during playback. */
export const H23 = table(() => ({
  controls: transcript({
    explanation: 'H22',
    player: 'H21',
    savedLineNumber: 86,
    lines: [
      ['ねえ、おおさかの ひとに さそわれたら、どう ことわる？', 84],
      ['にちようの あさは みんなで はしってるねん。', 84],
      ['めっちゃ けんこうてきじゃん。', 60],
      ['それで、かいしゃの せんぱいも さそったんや。', 84],
      ['わたしなら、ふたつへんじで さんかしちゃう。', 84],
      ['ところが、せんぱいの へんじは こう。', 60],
      ['さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。', 92],
      ['おっ、これは いけそうじゃん！', 44],
      ['ざんねん、はずれです。', 44],
      ['えっ、だめなの？', 44],
      ['しゃあない、これは もう おことわりやで。', 44],
    ],
  }),
  other: [{ n: 0, what: '长按第一句', kind: 'go', target: 'H17' }],
  ellipsis: [EPISODE],
}))
