import { back, go, state, table } from '../rows'

/** The settings when signed out, with a sign-in row instead of the account. */
export const H11a = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    state(1, 'rules.help', '规则怎么更新', [126, 405.67, 44, 44], {
      tip: '定期从服务器更新，只下载不上传。',
    }),
    state(2, 'jpSize', { demo: '日文字号' }, [90, 568.83, 235, 44], { input: 'range' }),
    state(3, 'kanji', '汉字亮度', [65, 674.33, 292, 44], { input: 'range' }),
    state(4, 'zh.help', '中文从哪来', [186, 733.33, 44, 44], {
      tip: '机翻（Apple 翻译），在手机上翻。',
    }),
    state(5, 'translator.help', '用哪家机翻', [125, 798.33, 44, 44], {
      tip: '中文行和「其实」用哪家机翻，默认 Apple 翻译，也能换 Google、DeepSeek、OpenAI 或自己的接口',
    }),
    state(6, 'repeat', '复读', [306, 915, 51, 44], { aria: { checked: false, role: 'switch' } }),
    state(7, 'autoPause', '自动暂停', [306, 1110, 51, 44], {
      aria: { checked: false, role: 'switch' },
    }),
    state(8, 'collectSound', '收藏提示音', [306, 1421.67, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    state(9, 'autoPrepare.help', '什么时候准备', [171, 1603.33, 44, 44], {
      tip: '最近两周打开过的源，有新内容就先下载、转写好。',
    }),
    state(10, 'autoPrepare', '自动准备新内容', [306, 1603.33, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    state(11, 'wifiOnly', '只用 Wi-Fi 下载', [306, 1668.33, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    go(12, 'storage', 'H16', { text: '存储2.3 GB' }, [17, 1723.33, 356, 48]),
    state(13, 'videoZh.help', '先用字幕的是什么意思', [155, 1834, 44, 44], {
      tip: '字幕里带中文就直接用，没有才机翻。',
    }),
    go(14, 'tab.today', 'H01', { text: '今天' }, [21, 765, 89.33, 48], {
      context: '主导航',
      aria: { current: true },
    }),
    go(15, 'tab.subs', 'H57', { text: '订阅' }, [114.33, 765, 97.33, 48], { context: '主导航' }),
    go(16, 'tab.saved', 'H42', { text: '收藏' }, [211.67, 765, 97.33, 48], { context: '主导航' }),
    go(17, 'tab.search', 'H04', '搜索', [322, 762, 56, 56]),
    go(18, 'login', 'H39', { text: '登录' }, [85, 169.33, 247, 23.33]),
  ],
}))
