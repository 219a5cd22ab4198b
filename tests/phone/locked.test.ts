import { setTimeout as passes } from 'node:timers/promises'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { eventually, startAtLine } from './learner'

const LINES = ['いち', 'に', 'さん', 'よん', 'ご', 'ろく', 'なな', 'はち', 'きゅう']

let phone: Awaited<ReturnType<typeof startAtLine>>

beforeEach(async () => {
  phone = await startAtLine('ja', ...LINES)
  await eventually(() => phone.press('继续播放'))
  await eventually(() => expect(phone.player()).toBeDefined())
})

afterEach(async () => expect(await phone.stop()).toEqual([]))

/** Plays from one second to another. Each line lasts a second. */
async function hear(from: number, to: number) {
  for (let sec = from; sec < to; sec += 0.1) {
    phone.player()!.playTo(sec)
    await passes(10)
  }
}

it.each([
  ['the player', 'きゅう', () => {}],
  ['the transcript', '0:08', () => phone.press('摊开全文')],
  ['the play queue', 'きゅう', () => phone.shell.openQueue()],
  ['the first page', 'きゅう', () => phone.nav.back()],
])(
  'renders nothing of %s on a locked phone, and the current line once it is unlocked',
  async (_, news, open) => {
    open()
    await hear(0, 2)
    await passes(500)
    phone.leaveApp()
    await passes(100)
    const before = phone.drawnCount()
    await hear(2, 8.5)
    expect(phone.drawnCount()).toBe(before)
    expect(phone.text()).not.toContain(news)
    phone.comeBack()
    // Nothing more is played, so only the unlocking can bring the line.
    await eventually(() => expect(phone.text()).toContain(news))
  },
)

it('the transcript follows playback again after the system has cancelled the scrolling finger', async () => {
  phone.press('摊开全文')
  await hear(0, 2)
  const list = phone.native('RCTScrollView')!
  const size = { width: 393, height: 851 }
  const scroll = { contentOffset: { x: 0, y: 400 }, contentSize: size, layoutMeasurement: size }
  phone.tell(list, 'topScrollBeginDrag', scroll)
  phone.tell(list, 'topScroll', scroll)
  const before = phone.commands.length
  const news = () => phone.commands.slice(before).map(({ name }) => name)
  await hear(2, 4)
  expect(news()).toEqual([])
  // After the user has scrolled the list, it stays there this long.
  await passes(3000)
  await hear(4, 6)
  expect(news()).toContain('scrollTo')
})
