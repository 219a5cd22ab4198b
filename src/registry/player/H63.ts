import { allCovered, go } from '../rows'
import type { ScreenTable } from '../types'
import { H05 } from './H05'

/** The question before a transcription is stopped. */
export const H63 = (): ScreenTable => ({
  controls: [
    ...allCovered(H05().controls),
    go(10, 'H05', { text: '继续转写' }, [60, 452, 135, 44], { context: '停止转写？' }),
    go(11, 'H63b', { text: '停止' }, [195, 452, 135, 44], { context: '停止转写？' }),
  ],
})
