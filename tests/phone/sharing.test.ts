import { readFileSync } from 'node:fs'
import { setTimeout as sleep } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { afterEach, expect, it } from 'vitest'
import { moduleOf } from './native/expo'
import { episode, FEED, feedOf } from './show'
import { eventually, startSignedIn } from './start-app'

let phone: Awaited<ReturnType<typeof startSignedIn>>
let offered: { uri: string; type: string } | null
let shared: { text: string; title: string | null } | null
const sharing = moduleOf({
  offer(uri: string, type: string) {
    offered = { uri, type }
    phone.leaveApp()
  },
  take() {
    const taken = shared
    shared = null
    return taken
  },
})

async function start() {
  offered = null
  phone = await startSignedIn(
    { [FEED]: feedOf(episode('One')) },
    { expoModules: () => ({ Sharing: sharing }) },
  )
}

afterEach(async () => expect(await phone.stop()).toEqual([]))

const choose = () => sharing.emit('onTaken')

it.each([
  ['an app was chosen', '导出了 1 档订阅', () => choose()],
  ['the choice is reported late', '导出了 1 档订阅', () => void setTimeout(choose, 300)],
  ['the sheet was closed', null, () => {}],
])('reports the result of an export correctly when %s', async (_, message, close) => {
  shared = null
  await start()
  await phone.shell.subscribe(FEED)
  phone.nav.go('H49')
  await eventually(() => phone.press('更多'))
  await eventually(() => phone.press('导出 OPML'))
  await eventually(() => expect(offered?.type).toBe('text/x-opml'))
  expect(readFileSync(fileURLToPath(offered!.uri.replace('content:', 'file:')), 'utf8')).toContain(
    FEED,
  )

  close()
  phone.comeBack()
  if (message) await eventually(() => expect(phone.text()).toContain(message))
  else {
    await eventually(() => expect(phone.text()).not.toContain('正在保存…'))
    await sleep(100)
    expect(phone.text()).not.toContain('导出了')
  }
})

it.each(['closed', 'open'])(
  'keeps the title of the page that an excerpt came from, with the app %s',
  async was => {
    const page = { text: '"海は広い" https://sea.example/a#:~:text=sea', title: '海の話' }
    shared = was === 'closed' ? page : null
    await start()
    if (was === 'open') {
      phone.leaveApp()
      shared = page
      phone.comeBack()
    }
    phone.nav.go('H42')
    await eventually(() => phone.press('摘录'))
    await eventually(() => expect(phone.text()).toContain('海は広い'))
    expect(phone.text()).toContain('sea.example · 海の話')
  },
)
