import { go, state, table } from '../rows'

/** The result of importing subscriptions from Apple Podcasts. */
export const H51 = table(() => ({
  controls: [
    go(0, 'done', 'H49', { text: '完成' }, [322, 54, 52, 44], { navigation: 'returnTo' }),
    state(1, 'expand', { text: '展开' }, [315, 219.36, 42, 44], { context: '导入结果' }),
    state(2, 'retry', { text: '重试' }, [286, 568.7, 71, 44], { context: '导入结果' }),
    state(3, 'anyway', { text: '仍然订阅' }, [263, 666.03, 94, 44], { context: '导入结果' }),
  ],
  ellipsis: [
    'ひとりごとラジオ',
    '朝の5分トーク',
    '夜ふかし雑談',
    '週末のんびりラジオ',
    'Daily English Talk',
  ],
}))
