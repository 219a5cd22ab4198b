import { covering, question } from '../rows'
import { SHOWS } from '../samples'
import type { ScreenTable } from '../types'
import { H03 } from './H03'

/** The question before unsubscribing from a podcast. */
export const H03b = (): ScreenTable =>
  covering(
    H03(),
    question(22, {
      title: `退订「${SHOWS.yurutto}」？`,
      scrim: { demo: `取消，回到${SHOWS.yurutto}` },
      from: 'H03',
      confirm: '退订',
      target: 'H49',
    }),
  )
