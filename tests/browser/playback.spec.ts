import { expect, type Page, test } from '@playwright/test'
import { installCardKeys } from './fixtures/audio/card-keys'
import { type HeardMark, installEar } from './fixtures/audio/ear'

// The radio's episodes hold a tone every 300 ms, each with a pitch of its own. Three belong to a
// line, of which the first begins 250 ms into the episode.
const TONE_MS = 300
const LINE_MS = 3 * TONE_MS
/** The pause before a line is repeated. */
const GAP_MS = LINE_MS / 2
const tonesOf = (...lines: number[]) => lines.flatMap(line => [0, 1, 2].map(i => 3 * line + i))

const RADIO = 'https://radio.example/feed.xml'
const UP = '階段をのぼる'
const DOWN = '階段をおりる'
const ADVERT = 'お知らせつきの回'
const keyOf = (guid: string) => `rss:${RADIO}#${guid}`

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const pressLine = (page: Page, text: string) => page.getByRole('button', { name: text }).click()

async function openPlayer(page: Page, feed = RADIO) {
  await page.addInitScript(installEar)
  await page.addInitScript(installCardKeys)
  await page.goto('/dev/playback')
  await page.getByTestId('player').waitFor()
  await page.evaluate(async feed => {
    playback.useSettings.getState().set({ speed: 1 })
    await playback.addFeed(feed)
    await ear.open()
  }, feed)
}

/** What is heard for so long after doing something. */
async function listen(page: Page, ms: number, act = async () => {}) {
  await page.evaluate(() => ear.take())
  await act()
  await page.waitForTimeout(ms)
  return page.evaluate(() => ear.take())
}

/** What is heard after a tap on a line, from its first tone on. */
async function listenTo(page: Page, text: string, tone: number, ms: number) {
  const { marks } = await listen(page, ms, () => pressLine(page, text))
  return marks.slice(marks.findIndex(({ mark }) => mark === tone))
}

const tones = (marks: HeardMark[]) => marks.map(({ mark }) => mark)
const steps = (marks: HeardMark[]) => marks.slice(1).map(({ atMs }, i) => atMs - marks[i]!.atMs)

const stateOf = (page: Page) => page.evaluate(() => playback.usePlayback.getState())
const place = (page: Page) => page.getByTestId('place')

test('a tap on a line lands on its first sound', async ({ page }) => {
  await openPlayer(page)
  await press(page, `Play ${UP}`)
  for (const [text, line] of [
    ['六段目', 5],
    ['二段目', 1],
    ['十段目', 9],
  ] as const) {
    const [first, ...others] = tonesOf(line)
    const heard = tones(await listenTo(page, text, first!, 1200))
    expect(heard.slice(0, 3)).toEqual([first, ...others])
  }
})

for (const speed of [0.5, 0.8, 1, 1.5, 2]) {
  test(`repeats lines at ${speed} times the speed, with a pause between`, async ({ page }) => {
    await openPlayer(page)
    await press(page, `Play ${UP}`)
    await press(page, 'Pause')
    await press(page, 'Repeat 2')
    await press(page, `${speed}×`)
    const expected = tonesOf(1, 1, 2, 2)
    const playMs = (4 * LINE_MS) / speed + 3 * GAP_MS
    const marks = await listenTo(page, '二段目', 3, playMs + 1000)
    expect(tones(marks).slice(0, expected.length)).toEqual(expected)
    steps(marks.slice(0, expected.length)).forEach((step, i) => {
      const isNewLine = i % 3 === 2
      const isRepeat = i % 6 === 2
      const expectedMs = TONE_MS / speed + (isRepeat ? GAP_MS : 0)
      // The player takes a moment to start again.
      expect(step - expectedMs).toBeGreaterThan(-70)
      expect(step - expectedMs).toBeLessThan(isNewLine ? 120 : 70)
    })
  })
}

test('repeats without end, and pauses after lines until told to go on', async ({ page }) => {
  await openPlayer(page)
  await press(page, `Play ${UP}`)
  await press(page, 'Repeat inf')
  await press(page, '2×')
  expect(new Set(tones(await listenTo(page, '三段目', 6, 5000)))).toEqual(new Set(tonesOf(2)))
  await expect(place(page)).toContainText(/pass [5-7]/)

  await press(page, 'Repeat')
  await press(page, 'Pause at ends')
  expect(tones(await listenTo(page, '五段目', 12, 1500))).toEqual(tonesOf(4))
  const { marks } = await listen(page, 1500, () => press(page, 'Play'))
  expect(tones(marks)).toEqual(tonesOf(5))
})

test('plays from the network, and from the file once there is one', async ({ page }) => {
  let requests = 0
  page.on('request', request => {
    if (/up\.mp3/.test(request.url())) requests++
  })
  await openPlayer(page)
  await press(page, `Play ${UP}`)
  expect(tones((await listen(page, 1000)).marks)).toContain(1)
  expect(requests).toBeGreaterThan(0)

  await press(page, `Keep ${UP}`)
  await expect.poll(() => page.evaluate(key => playback.keptAudio(key), keyOf('up'))).not.toBeNull()
  await press(page, `Play ${DOWN}`)
  expect(tones((await listen(page, 1000)).marks)).toContain(36)
  requests = 0
  await press(page, `Play ${UP}`)
  const [first, second] = tones((await listen(page, 1000)).marks)
  expect(first).toBeGreaterThan(1)
  expect(second).toBe(first! + 1)
  expect(requests).toBe(0)
})

test('goes on from the local copy in the middle of a line', async ({ page }) => {
  let requests = 0
  page.on('request', request => {
    if (/advert\.mp3/.test(request.url())) requests++
  })
  const switched = page.waitForEvent('console', message =>
    /换本机文件.*switched/.test(message.text()),
  )
  await openPlayer(page)
  const [lines, sound] = ['https://radio.example/lines.srt', 'https://radio.example/up.mp3']
  await page.evaluate(([key, lines, sound]) => playback.keepTranscript(key, lines, sound), [
    keyOf('advert'),
    lines,
    sound,
  ] as const)
  await press(page, `Play ${ADVERT}`)
  const { marks, longestGapMs } = await listen(page, 4000)
  await switched
  // The change may fall into a tone, which then sounds like two.
  const whole = marks.filter(({ mark }, i) => mark !== marks[i - 1]?.mark)
  expect(tones(whole)).toEqual(whole.map((_, i) => 37 - i))
  expect(Math.max(...steps(whole).map(step => Math.abs(step - TONE_MS)))).toBeLessThan(60)
  expect(longestGapMs).toBeLessThan(20)

  // The lines stand where this copy speaks them, behind the advertisement.
  expect(tones(await listenTo(page, '六段目', 15, 1200)).slice(0, 3)).toEqual(tonesOf(5))

  await press(page, `Play ${UP}`)
  await listen(page, 300)
  requests = 0
  await press(page, `Play ${ADVERT}`)
  expect(tones((await listen(page, 1000)).marks)[0]).toBeGreaterThan(16)
  expect(requests).toBe(0)
})

test('the queue goes on by itself', async ({ page }) => {
  await openPlayer(page)
  await press(page, `Play ${UP}`)
  await press(page, `Queue ${DOWN}`)
  await expect(page.getByTestId('queue')).toContainText(`${UP} → ${DOWN} · 1 集`)
  await pressLine(page, '最後の段')
  const { marks } = await listen(page, 3500)
  const next = marks.findIndex(({ mark }, i) => mark === 37 && marks[i - 1]?.mark === 37)
  expect(tones(marks).slice(next, next + 3)).toEqual([37, 36, 35])
  await expect(page.getByTestId('mini')).toHaveText(/^\d+月\d+日 · .+だんめ.+ · 階段をおりる$/)
  // 600 ms from the last tone to the end, and 300 ms from the beginning to the first.
  expect(steps(marks)[next - 1]! - 900).toBeLessThan(250)
})

test('the lock screen shows the line and its Chinese line, and seeks', async ({ page }) => {
  await openPlayer(page)
  await press(page, `Play ${UP}`)
  await expect.poll(() => stateOf(page).then(({ cues }) => cues.length)).toBe(12)
  await page.evaluate(key => {
    const status = { enabled: true, provider: 'google', model: '', literal: true }
    playback.useMtStatus.setState({ status })
    const zh = { 5: '第六级，到这里是一半。' }
    playback.useMtLines.setState({ byItem: { [key]: { zh, failed: {} } } })
  }, keyOf('up'))
  await page.evaluate(() => cardKeys.get('seekto')!({ seekTime: 4.76 }))
  const card = await page.evaluate(() => {
    const { title, artist, album } = navigator.mediaSession.metadata!
    return [title, artist, album]
  })
  expect(card).toEqual([
    'ろくだんめ、ここではんぶんです。',
    '第六级，到这里是一半。',
    `${UP} · かいだんラジオ`,
  ])
  expect(tones((await listen(page, 800)).marks)[0]).toBe(15)
})

test('what was tapped last plays', async ({ page }) => {
  await openPlayer(page)
  await press(page, 'Play 返事のない回')
  await press(page, 'Play 引っ越した回')
  expect(tones((await listen(page, 1000)).marks).slice(0, 2)).toEqual([37, 36])

  // All in one go, faster than any of them can load.
  await page.evaluate(
    names => {
      for (const name of names) {
        document.querySelector<HTMLElement>(`[aria-label="Play ${name}"]`)!.click()
      }
    },
    ['音のない回', DOWN, UP],
  )
  expect(tones((await listen(page, 1000)).marks).slice(0, 2)).toEqual([0, 1])
  await expect(page.getByRole('status')).toBeEmpty()
})

for (const [name, reason] of [
  ['音のない回', '这一集放不了，检查一下网络再试'],
  ['消えた回', '这一集的音频地址不安全，打不开'],
  ['返事のない回', '这一集放不了，检查一下网络再试'],
  ['途中で切れる回', '这一集放不了，检查一下网络再试'],
] as const) {
  test(`${name}: tells why nothing is heard`, async ({ page }) => {
    test.setTimeout(40_000)
    await openPlayer(page)
    await press(page, `Play ${name}`)
    await expect(page.getByRole('status')).toHaveText(reason, { timeout: 28_000 })
    await expect(place(page)).toHaveText(reason)
  })
}

test('after a crash, an episode goes on at most 10 s earlier', async ({ page, context }) => {
  const EPISODE = 'Play 第1回　はじめまして & 町の紹介'
  await openPlayer(page, 'https://podcast.example/feed.xml')
  await press(page, EPISODE)
  await press(page, '2×')
  const heardMs = () => page.evaluate(() => playback.usePlayback.getState().positionMs)
  await expect.poll(heardMs, { timeout: 15_000, intervals: [10] }).toBeGreaterThan(18_800)
  const stoppedMs = await heardMs()
  const devtools = await context.newCDPSession(page)
  const crash = page.waitForEvent('crash')
  devtools.send('Page.crash').catch(() => {})
  await crash

  const next = await context.newPage()
  await openPlayer(next, 'https://podcast.example/feed.xml')
  await press(next, EPISODE)
  await expect.poll(() => stateOf(next).then(({ playing }) => playing)).toBe(true)
  const { positionMs } = await stateOf(next)
  expect(positionMs).toBeGreaterThan(stoppedMs - 10_000)
  expect(positionMs).toBeLessThan(stoppedMs)
})
