import { back, disabled, go, state } from '../rows'
import { CHANNEL } from '../samples'
import type { ScreenTable } from '../types'

/** A YouTube video whose captions are still loading. */
export const H59 = (): ScreenTable => ({
  controls: [
    back(0, '收起播放页', [8, 54, 44, 44]),
    go(1, 'H18', '外观设置', [294, 54, 44, 44]),
    disabled(2, '文稿（字幕出来才有）', [338, 54, 44, 44]),
    state(3, '字幕要等多久', [342, 299, 44, 44], {
      tip: '视频先放着，字幕最多等 3 秒；拿不到就当这个视频没有日语字幕。',
    }),
    disabled(4, '重听这句（字幕出来才能用）', [16, 752, 52, 52]),
    disabled(5, '上一句（字幕出来才能用）', [89.5, 752, 52, 52]),
    state(6, '暂停', [171, 754, 48, 48]),
    disabled(7, '下一句（字幕出来才能用）', [248.5, 752, 52, 52]),
    disabled(8, '收藏这句（字幕出来才能收）', [322, 752, 52, 52]),
  ],
  other: [
    { n: 0, what: '（自动）字幕到了', kind: 'go', target: 'H55', auto: true },
    { n: 1, what: '（自动）字幕到了，是自动识别的', kind: 'go', target: 'H55b', auto: true },
    { n: 2, what: '（自动）播放 3 秒内没有日语字幕', kind: 'go', target: 'H60', auto: true },
    { n: 3, what: '（自动）上传者不许嵌入，或视频已经删了', kind: 'go', target: 'H61', auto: true },
  ],
  ellipsis: ['業務スーパーで一週間分まとめ買い', CHANNEL],
})
