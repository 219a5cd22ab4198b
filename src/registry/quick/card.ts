import type { ScreenCode } from '@/nav/codes'
import { go, state } from '../rows'
import type { ControlEntry } from '../types'

type Card = {
  /** What is reviewed, where it was left. */
  item: ScreenCode
  /** What the way back there is called. */
  resume: string
  /** All its speech points. */
  points: ScreenCode
  /** A line of it with its explanation. */
  explained: ScreenCode
  /** How far the round is, if that opens the list of the round. */
  progress?: string
  /** The point on the card. */
  point: string
  /** The lines to choose from, if it occurs on several. */
  lines?: readonly string[]
  /** The one of them that is heard. */
  line?: string
}

/** A card of the quick review, with the dock below. */
export function quickCard(card: Card): ControlEntry[] {
  const { item, resume, points, explained, progress, point, lines = [], line } = card
  const onCard = { context: point }
  const isOff = { aria: { pressed: false } }
  const buttons = lines.length > 0 ? 526.67 : 478.67
  const rows = [
    go(0, item, { demo: `收起速刷，${resume}` }, [8, 54, 44, 44]),
    go(0, points, '刷哪些', [338, 54, 44, 44]),
    ...(progress
      ? [go(0, 'H29', { demo: progress }, [16, 90, 358, 44], { aria: { expanded: false } })]
      : []),
    state(0, { demo: '收藏这个说法' }, [307, 141, 58, 44], { ...onCard, ...isOff }),
    ...lines.map((number, chip) =>
      state(0, { demo: `听第 ${number} 句` }, [93 + chip * 55.6, 478.67, 47.6, 44], {
        ...onCard,
        aria: { pressed: number === line },
      }),
    ),
    state(0, { text: '熟了，以后不刷' }, [33, buttons, 154, 44], onCard),
    go(0, explained, { text: '去原句看讲解' }, [195, buttons, 140, 44], onCard),
    state(0, '重听这句', [16, 714, 52, 52]),
    state(0, '上一个说法', [89.5, 714, 52, 52]),
    state(0, { demo: '暂停' }, [171, 716, 48, 48], { context: '复读 2 遍，正在第 1 遍' }),
    state(0, '下一个说法', [248.5, 714, 52, 52]),
    state(0, { demo: '收藏这句' }, [322, 714, 52, 52], isOff),
    state(0, '自动翻：不看手机也能刷', [80.6, 773, 79, 44], isOff),
    state(0, { demo: '语速 0.9×，点开调' }, [167.6, 773, 54.8, 44], isOff),
    state(0, '遮住中文行，点一下看', [230.4, 773, 79, 44], isOff),
  ]
  return rows.map((row, index) => ({ ...row, index }))
}
