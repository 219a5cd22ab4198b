import { allCovered, covered, go, table, WHOLE_SCREEN } from '../rows'
import { H28 } from './H28'

const POINTS = [
  ['关西', 'ほんま', '本当（真的）', '熟了'],
  ['缩约', 'ん', 'の', '熟了'],
  ['关西', 'やで', 'だよ', '收藏'],
  ['说法', 'じゃん', 'じゃないか', '跳过'],
  ['流行语', 'めっちゃ', 'とても', '熟了'],
  ['缩约', 'ん', 'の（のでは）', '跳过'],
  ['关西', 'ねん', 'のだ／んだ', '当前'],
  ['缩约', 'じゃ', 'では', '还没刷'],
  ['关西', 'やねん', 'なんだ', '还没刷'],
  ['缩约', 'てる', 'ている', '还没刷'],
  ['流行语', 'マジ', '本当（に）', '还没刷'],
  ['关西', 'や', 'だ', '还没刷'],
  ['缩约', 'とく', 'ておく', '还没刷'],
  ['关西', 'あかん', 'だめ（不行）', '还没刷'],
  ['缩约', 'ちゃう', 'てしまう', '还没刷'],
  ['关西', 'しゃあない', 'しかたない', '还没刷'],
  ['缩约', 'てた', 'ていた', '还没刷'],
  ['关西', 'やろ', 'だろう', '还没刷'],
] as const

const LIST = { context: '这次刷的 18 个说法' }

/** The list of the current round, over a card of the quick review. */
export const H29 = table(() => ({
  controls: [
    ...allCovered(H28().controls.slice(0, 2)),
    covered(2, 'progress', { demo: '第 7 个，共 18 个，点一下收起' }, [16, 90, 358, 44], {
      aria: { expanded: true },
    }),
    ...allCovered(H28().controls.slice(3)),
    go(18, 'list.scrim', 'H28', '收起这次刷的', WHOLE_SCREEN),
    go(19, 'list.close', 'H28', '收起', [342, 146, 44, 44], LIST),
    ...POINTS.map(([stamp, text, standard, status], row) => {
      const isCurrent = status === '当前'
      // A heading separates the remaining cards.
      const y = 195 + row * 44 + (status === '还没刷' ? 32 : 0)
      const label = `第 ${row + 1} 个：${stamp} ${text} → ${standard}，${status}`
      return go(20 + row, `row.${row}`, 'H28', { demo: label }, [0, y, 390, 44], {
        ...LIST,
        ...(isCurrent && { aria: { current: true } }),
      })
    }),
  ],
  ellipsis: POINTS.map(([, text, standard]) => `${text}→${standard}`),
}))
