import { back, go, state, table } from '../rows'
import { FOUND } from '../samples'

/** The add page after pasting a link to a site with a feed. */
export const H50c = table(() => ({
  controls: [
    back(0, 'close', '关闭', [8, 54, 44, 44]),
    go(1, 'clear', 'H50', '清空', [329, 106, 44, 44]),
    state(2, 'subscribe', { demo: `订阅 ${FOUND.site.title}` }, [121, 261.06, 64, 44]),
    state(3, 'toggle', '新文章到了先抓好全文', [306, 411.06, 51, 44], {
      aria: { checked: true, role: 'switch' },
    }),
  ],
  ellipsis: [FOUND.site.link, '朝の喫茶店で出会う人たち', '商店街の古本屋', '路地裏の猫たち'],
}))
