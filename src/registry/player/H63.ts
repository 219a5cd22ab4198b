import { allCovered, go, table } from '../rows'
import { H05 } from './H05'

/** The question before a transcription is stopped. */
export const H63 = table(() => ({
  controls: [
    ...allCovered(H05().controls),
    go(10, 'confirm.resume', 'H05', { text: '继续转写' }, [60, 452, 135, 44], {
      context: '停止转写？',
    }),
    go(11, 'confirm.stop', 'H63b', { text: '停止' }, [195, 452, 135, 44], {
      context: '停止转写？',
    }),
  ],
}))
