import { back, go, miniOpen, miniToggle, state, system, tabBar, table, undrawn } from '../rows'

const ARTICLE = { context: '文章' }

/** A subscribed site. */
export const H52 = table(() => ({
  controls: [
    back(0, 'back', '返回', [8, 54, 44, 44]),
    undrawn(1, 'more', '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    go(2, 'subscribed', 'H52b', { text: '已订阅' }, [128, 176, 87, 44]),
    state(3, 'help.prepare', '全文从哪来', [178, 232, 44, 44], {
      context: '这个源的设置',
      tip: '这个网站的订阅只给摘要。全文从原网页取，只存在这台手机上；要登录才能看的不取。你最近两周看过，App 自动打开了这个开关。',
    }),
    state(4, 'prepare', '新文章提前取全文', [310, 232, 51, 44], {
      context: '这个源的设置',
      aria: { checked: true, role: 'switch' },
    }),
    state(5, 'notify', '新内容提醒', [310, 285, 51, 44], {
      context: '这个源的设置',
      aria: { checked: false, role: 'switch' },
    }),
    system(6, 'members.origin', 'openUrl', { text: '原网页' }, [297, 686, 60, 44], {
      context: '文章',
      action: '原网页打不开',
    }),
    go(7, 'dokusho.title', 'H53', { text: '積ん読も、読書のうち' }, [33, 765, 324, 21.67], ARTICLE),
    miniToggle(8),
    ...tabBar(9, 'subs'),
    go(13, 'benri.title', 'H53', { text: '便利すぎない台所' }, [33, 486, 324, 21.67], ARTICLE),
    go(
      14,
      'sento.title',
      'H53',
      { text: '湯上がりのコーヒー牛乳' },
      [33, 575, 324, 21.67],
      ARTICLE,
    ),
    go(15, 'members.title', 'H58', { text: '夜明け前の台所' }, [33, 676, 248, 21.67], ARTICLE),
    miniOpen(16),
  ],
}))
