import { setTimeout as sleep } from 'node:timers/promises'
import { expect, it } from 'vitest'
import { eventually, startAtLine } from './start-app'

it('in landscape, a phone shows only the line, and a tablet the player', async () => {
  const phone = await startAtLine('en', 'Hello')
  const isAlone = () => phone.shows('player.landscape') || phone.shows('player.typewriter')
  phone.resize(851, 393)
  await eventually(() => expect(isAlone()).toBe(true))
  phone.resize(1280, 800)
  await eventually(() => expect(isAlone()).toBe(false))
  await sleep(200)
  expect(phone.shows('sentence.card')).toBe(true)
  expect(await phone.stop()).toEqual([])
})

it('in landscape, controls stay clear of the phone’s own buttons and camera', async () => {
  const phone = await startAtLine('ja', '猫がいる')
  phone.press('练习')
  await eventually(() => expect(phone.hasLabel('已打 0 个')).toBe(true))
  phone.resize(851, 393, { top: 0, right: 48, bottom: 0, left: 30 })
  for (const key of ['q', 'p', '退出练习', '提示'])
    await eventually(() => {
      const { left, right } = phone.marginsOf(key)
      expect(left).toBeGreaterThanOrEqual(30)
      expect(right).toBeGreaterThanOrEqual(48)
    })
  expect(phone.marginsOf('罗马字键盘')).toEqual({ left: 0, right: 0 })
  expect(await phone.stop()).toEqual([])
})
