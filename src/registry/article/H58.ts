import { go, system, table, undrawn } from '../rows'
import { SITE } from '../samples'

/** An article for which the site offers only a summary. */
export const H58 = table(() => ({
  controls: [
    go(0, 'back', 'H52', { text: SITE }, [8, 54, 120, 44], { navigation: 'returnTo' }),
    undrawn(1, 'more', '更多', [338, 54, 44, 44], { action: '示例里没有这个菜单' }),
    system(2, 'origin', 'openUrl', { text: '打开原网页' }, [57, 300, 120, 44], {
      context: '这篇只有摘要',
      action: '原网页打不开',
    }),
  ],
}))
