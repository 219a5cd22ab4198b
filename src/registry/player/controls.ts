import { back, go, state } from '../rows'
import type { OtherEntry } from '../types'

// Controls shared by most states of the player.

/** The player's top bar. */
export const playerTop = () => [
  back(0, 'collapse', '收起播放页', [8, 54, 44, 44]),
  go(1, 'appearance', 'H18', '外观设置', [294, 54, 44, 44]),
  go(2, 'transcript', 'H23', '文稿', [338, 54, 44, 44]),
]

/** Opens help on how to hear what a line really means. */
export const actuallyHelp = (index: number) =>
  state(index, 'actually.help', '怎么听出来', [318, 395, 44, 44], { context: '当前句' })

/** The speech point being spoken. */
export const nowReading = (index: number) =>
  go(
    index,
    'nowReading',
    'H22',
    { demo: '正在读第 ④ 个口语点，点一下停在这句看全部' },
    [16, 474, 358, 40],
  )

export const wordOfLine = (index: number) =>
  go(index, 'word.3', 'H07', { text: 'うれしい' }, [225, 262, 88, 44], { context: '当前句' })

/** Tapping any other word of the line. */
export const lookupAnyWord: OtherEntry = {
  n: 0,
  what: '这句里的一个词',
  kind: 'go',
  target: 'H07',
}

type Dock = {
  /** `follow`: playing. `paused`: explaining the line. `queue`: going through saved lines. */
  mode?: 'follow' | 'paused' | 'queue'
  isSaved?: boolean
  pausesAfterLine?: boolean
  repeats?: boolean
  /** The open picker or menu. The same control closes it again. */
  open?: 'count' | 'speed' | 'mask' | 'modes'
}

export function listenDock(
  first: number,
  { mode = 'follow', isSaved = false, pausesAfterLine = false, repeats = false, open }: Dock,
) {
  const unit = mode === 'queue' ? '条' : '句'
  return [
    state(first, 'replay', '重听这句', [16, 676, 52, 52]),
    state(first + 1, 'prev', `上一${unit}`, [89.5, 676, 52, 52]),
    playButton(first + 2, mode, repeats),
    state(first + 3, 'next', `下一${unit}`, [248.5, 676, 52, 52]),
    state(first + 4, 'save', { demo: isSaved ? '已收藏' : '收藏这句' }, [322, 676, 52, 52], {
      aria: { pressed: isSaved },
    }),
    state(first + 5, 'autoPause', { text: '自动暂停' }, [21.1, 735, 91, 44], {
      aria: { pressed: pausesAfterLine },
    }),
    state(first + 6, 'repeat', { text: '复读' }, [121.1, 743, 61, 30], {
      aria: { pressed: repeats },
    }),
    go(
      first + 7,
      'repeat.count',
      open === 'count' ? 'H21' : 'H36',
      { demo: '复读遍数：3 遍，点开改' },
      [182.1, 743, 36, 30],
      { aria: { expanded: open === 'count' } },
    ),
    go(
      first + 8,
      'speed',
      open === 'speed' ? 'H21' : 'H37',
      { demo: `语速 0.9×，${open === 'speed' ? '点一下收起' : '点开调'}` },
      [227.1, 735, 54.8, 44],
      { aria: { expanded: open === 'speed' } },
    ),
    go(
      first + 9,
      'mask',
      open === 'mask' ? 'H21' : 'H38',
      '遮住中文行，点一下看',
      [289.9, 735, 79, 44],
      open === 'mask' ? { aria: { current: true } } : undefined,
    ),
    go(
      first + 10,
      'modes',
      open === 'modes' ? 'H21' : 'H65',
      '学习模式：学习流、练习、听写，点开选',
      [149.5, 773, 91, 44],
      { aria: { expanded: open === 'modes' } },
    ),
  ]
}

function playButton(index: number, mode: Dock['mode'], repeats: boolean) {
  const bounds = [171, 678, 48, 48] as const
  switch (mode) {
    case 'paused':
      return go(index, 'play', 'H21', { demo: '继续播放' }, bounds)
    case 'queue':
      return state(index, 'play', { demo: '继续播放' }, bounds)
    default:
      return go(
        index,
        'play',
        'H22',
        { demo: '暂停' },
        bounds,
        repeats ? { context: '复读 3 遍，正在第 2 遍' } : undefined,
      )
  }
}

/** The dock for an episode without a transcript. */
export const plainDock = (first: number) => [
  go(first, 'speed', 'H37', { demo: '语速 0.9×，点开调' }, [125, 773, 54.8, 44], {
    aria: { expanded: false },
  }),
  state(first + 1, 'back15', '后退 15 秒', [89.5, 714, 52, 52]),
  state(first + 2, 'play', { demo: '暂停' }, [171, 716, 48, 48]),
  state(first + 3, 'forward15', '前进 15 秒', [248.5, 714, 52, 52]),
  state(first + 4, 'save', '收藏这一处', [322, 714, 52, 52]),
]
