import { lineMenu } from '../line-menu'
import { covered, go, WHOLE_SCREEN } from '../rows'
import type { ScreenTable } from '../types'

const LINES = [
  ['で、きのうの ドラマ、みた？', 107, 60],
  ['みた みた。ほんま わらった。', 167, 60],
  ['なんで？どの ばめん？', 227, 60],
  ['しゅじんこうが ひっこしの ひを まちがえたんや。', 287, 84],
  ['あさから ずっと、そとで まつのは しんどい。', 371, 84],
  ['もう ゆうがたやで。あかんわ。', 455, 60],
  ['マジ？ぎょうしゃは きょう くる はずだったのに。', 515, 84],
  ['あ……ひっこし、あしたやねん。', 599, 60],
  ['わたしも おなじ こと、やるかも。', 659, 60],
  ['で、ふたりは はこの うえで なべを したんや。', 719, 84],
  ['いい はなしじゃん。', 803, 60],
  ['ともだちやねん。なべ ひとつで チャラや。', 863, 83],
] as const

/** The menu of a line, over the transcript. */
export const H17 = (): ScreenTable => ({
  controls: [
    covered(0, '收起播放页', [8, 54, 44, 44]),
    covered(1, '在文稿里搜索', [294, 54, 44, 44]),
    covered(2, '文稿', [338, 54, 44, 44]),
    ...LINES.map(([text, y, h], line) =>
      covered(3 + line, { text }, [13, y, 364, h], { context: '文稿' }),
    ),
    covered(15, '重听这句', [16, 752, 52, 52]),
    covered(16, '上一句', [89.5, 752, 52, 52]),
    covered(17, '暂停', [171, 754, 48, 48]),
    covered(18, '下一句', [248.5, 752, 52, 52]),
    covered(19, '收藏这句', [322, 752, 52, 52], { aria: { pressed: true } }),
    ...lineMenu(20, { x: 13, y: 389, explain: 'H22' }),
    go(25, 'H23', '收起菜单', WHOLE_SCREEN),
  ],
})
