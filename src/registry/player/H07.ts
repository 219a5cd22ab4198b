import { allCovered, go, state, WHOLE_SCREEN } from '../rows'
import type { ScreenTable } from '../types'
import { H21 } from './H21'

/** A word of the current line, looked up. */
export const H07 = (): ScreenTable => ({
  controls: [
    // The top of the player and the help for its line.
    ...allCovered(H21().controls.slice(0, 4)),
    state(4, '读这个词', [294, 490, 44, 44], { context: '查词' }),
    go(5, 'H21', '关闭查词卡', [338, 490, 44, 44], { context: '查词' }),
    state(6, { text: '收藏' }, [20, 740, 82, 44], { context: '查词', aria: { pressed: false } }),
    go(7, 'H21', '收起查词卡', WHOLE_SCREEN),
  ],
})
