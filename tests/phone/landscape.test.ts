import { setTimeout as wait } from 'node:timers/promises'
import { expect, it } from 'vitest'
import { soon, startAtLine } from './learner'

it('a phone held sideways shows the line alone, a tablet the player', async () => {
  const phone = await startAtLine('en', 'Hello')
  const isAlone = () => phone.shows('player.landscape') || phone.shows('player.typewriter')
  phone.resize(851, 393)
  await soon(() => expect(isAlone()).toBe(true))
  phone.resize(1280, 800)
  await soon(() => expect(isAlone()).toBe(false))
  await wait(200)
  expect(phone.shows('sentence.card')).toBe(true)
  expect(await phone.stop()).toEqual([])
})
