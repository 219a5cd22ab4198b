import { setTimeout as sleep } from 'node:timers/promises'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { eventually, startAtLine } from './start-app'

const LINES = ['いち', 'に', 'さん', 'よん', 'ご', 'ろく', 'なな', 'はち', 'きゅう']

let phone: Awaited<ReturnType<typeof startAtLine>>

beforeEach(async () => {
  phone = await startAtLine('ja', ...LINES)
  await eventually(() => phone.press('继续播放'))
  await eventually(() => expect(phone.player()).toBeDefined())
})

afterEach(async () => expect(await phone.stop()).toEqual([]))

/** Plays from one second to another. Each line lasts a second. */
async function playThrough(from: number, to: number) {
  for (let sec = from; sec < to; sec += 0.1) {
    phone.player()!.playTo(sec)
    await sleep(10)
  }
}

it.each([
  ['the player', 'きゅう', () => {}],
  ['the transcript', '0:08', () => phone.press('摊开全文')],
  ['the play queue', 'きゅう', () => phone.shell.openQueue()],
  ['the first page', 'きゅう', () => phone.nav.back()],
])(
  'renders nothing of %s on a locked phone, and the current line once it is unlocked',
  async (_, currentLine, open) => {
    open()
    await playThrough(0, 2)
    await sleep(500)
    phone.leaveApp()
    await sleep(100)
    const before = phone.renderCount()
    await playThrough(2, 8.5)
    expect(phone.renderCount()).toBe(before)
    expect(phone.text()).not.toContain(currentLine)
    phone.comeBack()
    // Nothing more is played, so only the unlocking can bring the line.
    await eventually(() => expect(phone.text()).toContain(currentLine))
  },
)

it('the transcript follows playback again after the system has cancelled the scrolling finger', async () => {
  phone.press('摊开全文')
  await playThrough(0, 2)
  const list = phone.native('RCTScrollView')!
  const size = { width: 393, height: 851 }
  const scroll = { contentOffset: { x: 0, y: 400 }, contentSize: size, layoutMeasurement: size }
  phone.sendEvent(list, 'topScrollBeginDrag', scroll)
  phone.sendEvent(list, 'topScroll', scroll)
  const before = phone.commands.length
  const newCommands = () => phone.commands.slice(before).map(({ name }) => name)
  await playThrough(2, 4)
  expect(newCommands()).toEqual([])
  // After the user has scrolled the list, it stays there this long.
  await sleep(3000)
  await playThrough(4, 6)
  expect(newCommands()).toContain('scrollTo')
})
