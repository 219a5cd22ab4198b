import { go, state, table } from '../rows'
import { SHOWS } from '../samples'

/** Onboarding: how good is your Japanese? */
export const H13 = table(() => ({
  controls: [
    go(0, 'skip', 'H02', { text: '跳过' }, [328, 54, 54, 44], { navigation: 'toRoot' }),
    state(1, 'level.beginner', { text: '入门 N5–N4慢速、带讲解的学习者节目' }, [16, 223, 358, 80], {
      context: '日语水平',
      aria: { checked: false, role: 'radio' },
    }),
    state(2, 'level.intermediate', { text: '中级 N3日常闲聊能听懂一半' }, [16, 315, 358, 80.67], {
      context: '日语水平',
      aria: { checked: true, role: 'radio' },
    }),
    state(
      3,
      'level.advanced',
      { text: '高级 N2–N1想听原汁原味的闲聊和新闻' },
      [16, 407.67, 358, 80],
      {
        context: '日语水平',
        aria: { checked: false, role: 'radio' },
      },
    ),
    go(4, 'demo', 'H21', { text: '先听一段示范' }, [24, 752, 342, 52]),
  ],
  other: [{ n: 0, what: '（自动）示范听完', kind: 'go', target: 'H02', auto: true }],
  ellipsis: [SHOWS.yurutto, SHOWS.tonari, SHOWS.kansaiken],
}))
