import { EMAIL } from '@/core/state/demo-ids'
import { back, go, state, tabBar, table } from '../rows'

/** The settings of a signed-in user. */
export const H11 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    go(1, 'account', 'H12', { demo: `账号：${EMAIL}，已同步` }, [17, 149, 356, 68.67]),
    state(2, 'rules.help', '规则怎么更新', [126, 410.33, 44, 44], {
      tip: '定期从服务器更新，只下载不上传。',
    }),
    state(3, 'jpSize', { demo: '日文字号' }, [90, 573.5, 235, 44], { input: 'range' }),
    state(4, 'kanji', '汉字亮度', [65, 679, 292, 44], { input: 'range' }),
    state(5, 'zh.help', '中文从哪来', [186, 738, 44, 44], {
      tip: '机翻（Apple 翻译），在手机上翻。',
    }),
    state(6, 'translator.help', '用哪家机翻', [125, 803, 44, 44], {
      tip: '中文行和「其实」用哪家机翻，默认 Apple 翻译，也能换 Google、DeepSeek、OpenAI 或自己的接口',
    }),
    state(7, 'repeat', '复读', [306, 919.67, 51, 44], { aria: { checked: false, role: 'switch' } }),
    state(8, 'autoPause', '自动暂停', [306, 1114.67, 51, 44], {
      aria: { checked: false, role: 'switch' },
    }),
    state(9, 'collectSound', '收藏提示音', [306, 1426.33, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    state(10, 'autoPrepare.help', '什么时候准备', [171, 1608, 44, 44], {
      tip: '最近两周打开过的源，有新内容就先下载、转写好。',
    }),
    state(11, 'autoPrepare', '自动准备新内容', [306, 1608, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    state(12, 'wifiOnly', '只用 Wi-Fi 下载', [306, 1673, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
    go(13, 'storage', 'H16', { text: '存储2.3 GB' }, [17, 1728, 356, 48]),
    state(14, 'videoZh.help', '先用字幕的是什么意思', [155, 1838.67, 44, 44], {
      tip: '字幕里带中文就直接用，没有才机翻。',
    }),
    ...tabBar(15, 'today'),
  ],
  other: [
    // Unused, so that the entries below keep their numbers.
    { n: 0, what: '（空着）', kind: 'undrawn', target: null, action: '示例里没有' },
    { n: 1, what: '「复读遍数」这一行', kind: 'go', target: 'H36' },
    {
      n: 2,
      what: '「耳机按两下」这一行',
      kind: 'undrawn',
      target: null,
      action: '耳机按两下：下一句，或者收藏',
    },
    {
      n: 3,
      what: '「操作按钮和锁屏控件」这一行',
      kind: 'undrawn',
      target: null,
      action: '在系统设置里把操作按钮绑成「收藏」',
    },
    { n: 4, what: '往下滚', kind: 'go', target: 'H41' },
  ],
  ellipsis: [EMAIL],
}))
