import { allCovered, covered, go, system, table, WHOLE_SCREEN } from '../rows'
import { VIDEO_FOLDER } from '../samples'
import { H33 } from './H33'

/** The subtitle sheet of a local video. */
export const H34 = table(() => ({
  controls: [
    ...allCovered(H33().controls.slice(0, 1)),
    covered(1, 'subs', { demo: '第 2 集 · 简日双语字幕，点一下收起' }, [125.29, 54, 139.42, 44], {
      aria: { expanded: true },
    }),
    ...allCovered(H33().controls.slice(2)),
    go(18, 'subs.scrim', 'H33', '收起字幕', WHOLE_SCREEN),
    go(19, 'subs.close', 'H33', '关闭', [342, 609.67, 44, 44], { context: '字幕' }),
    system(20, 'subs.change', 'undrawn', { text: '换字幕…' }, [17, 757, 356, 52], {
      context: '字幕',
      action: '选字幕文件（系统文件选择器）',
    }),
  ],
  ellipsis: [VIDEO_FOLDER, '「真的」「认真的」', '第02話.ja-zh.ass'],
}))
