import { back, disabled, go, state } from '../rows'
import type { ScreenTable } from '../types'

/** An episode that plays while its transcript is being made. */
export const H05 = (): ScreenTable => ({
  controls: [
    back(0, '收起播放页', [8, 54, 44, 44]),
    go(1, 'H18', '外观设置', [294, 54, 44, 44]),
    disabled(2, '文稿（转写完才有）', [338, 54, 44, 44]),
    // What it explains depends on who transcribes, so the page has the text.
    state(3, '转写怎么进行', [237, 330, 44, 44], { context: '转写' }),
    go(4, 'H63', { text: '停止转写' }, [140, 470, 110, 44], { context: '转写' }),
    go(5, 'H37', '语速 0.9×，点开调', [125, 773, 54.8, 44], { aria: { expanded: false } }),
    state(6, '后退 15 秒', [89.5, 714, 52, 52]),
    state(7, { text: '暂停' }, [171, 716, 48, 48]),
    state(8, '前进 15 秒', [248.5, 714, 52, 52]),
    state(9, '收藏这一处', [322, 714, 52, 52]),
  ],
})
