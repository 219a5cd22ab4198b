import { go, state, table } from '../rows'

/** The result of a round of quick review. */
export const H30 = table(() => ({
  controls: [
    go(0, 'collapse', 'H21', { demo: '收起速刷，回到 086 接着听' }, [8, 54, 44, 44], {
      navigation: 'replace',
    }),
    go(1, 'pick', 'H09', '刷哪些', [338, 54, 44, 44], { navigation: 'returnTo' }),
    state(2, 'help', '熟了是什么意思', [104, 232, 44, 44]),
    go(3, 'listen', 'H24', { text: '精听这 3 句' }, [16, 566, 358, 48], { navigation: 'replace' }),
    go(4, 'again', 'H28', { text: '再刷跳过的 6 个' }, [16, 626, 358, 48]),
    go(5, 'resume', 'H21', { text: '回到 086 接着听' }, [16, 686, 358, 48], {
      navigation: 'replace',
    }),
  ],
}))
