import { expect, it, vi } from 'vitest'
import { startPhone } from './phone'

const soon = (check: () => void) => vi.waitFor(check, { timeout: 30_000 })

it('reaches a menu, and nothing of the article below it', async () => {
  const phone = startPhone()
  await soon(() => expect(phone.text()).toContain('你在学什么？'))
  phone.open('tavolin://screen/H53c')
  await soon(() => expect(phone.spoken()).toContain('看讲解'))
  expect(phone.text()).toContain('番台の')
  expect(phone.spoken()).not.toContain('番台の')
  expect(await phone.stop()).toEqual([])
})
