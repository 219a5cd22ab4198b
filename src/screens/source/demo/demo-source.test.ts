import { beforeEach, expect, it } from 'vitest'
import { setReword } from '@/core/labels'
import { resetAllStores } from '@/core/state/create-store'
import { ITEM, SRC } from '@/core/state/demo-ids'
import type { SourceItemRow } from '@/feeds/source/types'
import { patchDemo, useDemo } from '@/scenes/demo'
import { demoSource } from './demo-source'
import { useDemoSourceUi } from './demo-source-ui'

beforeEach(resetAllStores)
setReword(designed => designed)

const page = (id: string, playing: string | null = null) =>
  demoSource(id, { world: useDemo.getState(), ui: useDemoSourceUi.getState(), playing })!

const row = (id: string, item: string, playing?: string) =>
  page(id, playing).rows.find(({ key }) => key === item)!

const visibleTexts = ({ status, action, links, open }: SourceItemRow) => [
  status?.text,
  action?.label,
  links.map(({ label }) => label).join(),
  open,
]

it.each([
  [SRC.yurutto, ITEM.ep131, ['下载中 42% · 26 分', '停止下载 #131', '', 'H48']],
  [SRC.yurutto, ITEM.ep130, ['能学了 · 31 分', '播放 #130', '', 'H48']],
  [SRC.yurutto, ITEM.ep129, ['转写中 63% · 约 3 分钟', '接着播放 #129', '', 'H48']],
  [
    SRC.yurutto,
    ITEM.ep128,
    ['能学了 · 听到第 86 句', '接着播放 #128', '收了 3 句,口语点 47', 'H48'],
  ],
  [SRC.yurutto, ITEM.ep127, ['22 分 · 没下载', '下载 #127', '', 'H48']],
  [SRC.yurutto, ITEM.ep126, ['下载失败：手机空间不够，还差 1.2 GB', '重试', '', 'H48']],
  [SRC.kurashi, ITEM.veranda, ['取全文中 · 约 6 分', undefined, '', null]],
  [SRC.kurashi, ITEM.sento, ['能学了 · 读到第 2 句，共 18 句', undefined, '', 'H53']],
  [SRC.kurashi, ITEM.members, ['只有摘要', '原网页', '', 'H58']],
  [SRC.kurashi, ITEM.dokusho, ['读完了 · 约 7 分', undefined, '', 'H53']],
  [SRC.yui, ITEM.tokyoWeek, ['看到 4:12', undefined, '', 'H59']],
  [SRC.shitamachi, ITEM.shitamachi4, [undefined, '选字幕', '', null]],
])('%s shows the progress of %s', (source, item, expected) => {
  expect(visibleTexts(row(source, item))).toEqual(expected)
})

it('shows a stopped transcription with a button to resume it', () => {
  patchDemo(({ prep }) => {
    prep.find(({ itemKey }) => itemKey === ITEM.ep129)!.paused = true
  })
  expect(visibleTexts(row(SRC.yurutto, ITEM.ep129))).toEqual([
    '听到 4:12 · 转写停在 63% · 24 分',
    '接着播放 #129',
    '接着转写',
    'H48',
  ])
})

it('lets the user start and stop downloads', () => {
  const { download, stop } = useDemoSourceUi.getState()
  const text = (item: string) => row(SRC.yurutto, item).status?.text
  download(ITEM.ep127)
  expect(text(ITEM.ep127)).toBe('下载中 0% · 22 分')
  stop(ITEM.ep127)
  expect(text(ITEM.ep127)).toBe('22 分 · 没下载')
  stop(ITEM.ep131)
  expect(text(ITEM.ep131)).toBe('下载停在 42% · 26 分')
})

it('marks the newest items as unread, and the playing one as current', () => {
  const keys = (flag: 'unread' | 'current', playing?: string) =>
    page(SRC.yurutto, playing)
      .rows.filter(row => row[flag])
      .map(({ key }) => key)
  expect(keys('unread')).toEqual([ITEM.ep131, ITEM.ep130])
  expect(keys('current', ITEM.ep130)).toEqual([ITEM.ep130])
  expect(keys('current')).toEqual([ITEM.ep129])
})

it('counts what unsubscribing would delete; returns null for unknown sources', () => {
  expect(page(SRC.yurutto).unsub.lines[0]).toBe('不再收新的一集；已下载的 3 集会删掉。')
  expect(page(SRC.kurashi).unsub.lines[0]).toBe('不再收新文章；取好的 3 篇全文会删掉。')
  expect(page('rss:elsewhere')).toBeNull()
})
