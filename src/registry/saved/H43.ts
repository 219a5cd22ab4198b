import { go, miniOpen, miniToggle, state, tabBar, table, undrawn } from '../rows'

const TYPES = [
  ['all', '全部 136', 16, 75.6],
  ['word', '词 118', 99.6, 63.6],
  ['point', '口语点 18', 171.2, 84.4],
] as const
/** Words by their reading, and speech points. */
const ROWS = [
  ['H33', 'マジ'],
  ['H07', 'ぎょうしゃ'],
  ['H07', 'うれしい'],
  ['H22', 'やねん'],
  ['H07', 'みっかぼうず'],
  ['H22', 'てん'],
  ['H07', 'つづく'],
  ['H07', 'バキバキ'],
  ['H07', 'けっきょく'],
  ['H07', 'えんりょ'],
  ['H07', 'ひっこし'],
  ['H07', 'ちょうし'],
] as const

/** The saved words and speech points. */
export const H43 = table(() => ({
  controls: [
    go(0, 'write', 'H46', { text: '写卡片' }, [301, 54, 81, 44]),
    go(1, 'book.lines', 'H42', { text: '句子' }, [19, 140, 88, 44], {
      context: '收藏的种类',
      aria: { role: 'radio', pressed: false },
    }),
    state(2, 'book.words', { text: '单词' }, [109, 140, 96, 44], {
      context: '收藏的种类',
      aria: { role: 'radio', pressed: true },
    }),
    state(3, 'help', '单词存在哪', [338, 140, 44, 44], {
      tip: '单词跟着账号同步，换设备也在；收藏时的原句只留在收它的那台设备上。',
    }),
    ...TYPES.map(([type, text, x, w], chip) =>
      state(4 + chip, `type.${type}`, { text }, [x, 214, w, 44], {
        context: '按类型筛选',
        aria: { pressed: chip === 0 },
      }),
    ),
    undrawn(7, 'sort', { text: '按收藏时间' }, [272, 254, 102, 44], {
      action: '示例只按收藏时间排',
    }),
    ...ROWS.flatMap(([target, text], row) => {
      const y = 303 + row * 68
      return [
        go(8 + row * 2, `word.${row}.open`, target, { text }, [17, y, 308, 67], {
          context: '单词',
        }),
        go(
          9 + row * 2,
          `word.${row}.unsave`,
          'H43b',
          { text: `取消收藏「${text}」` },
          [325, y + 12, 44, 44],
          {
            context: '单词',
          },
        ),
      ]
    }),
    miniToggle(32),
    ...tabBar(33, 'saved', { atRoot: true }),
    miniOpen(37),
  ],
}))
