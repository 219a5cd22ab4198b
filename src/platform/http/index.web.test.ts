import { expect, it, vi } from 'vitest'

const ACCOUNTS = 'https://accounts.example'
vi.stubEnv('EXPO_PUBLIC_ACCOUNT_URL', `${ACCOUNTS}/base`)
vi.stubGlobal('location', new URL('https://app.example/'))
const { http } = await import('.')

it('calls the hosted account service directly, and all other servers through the relay', () => {
  const urls = [`${ACCOUNTS}/auth/v1/otp`, 'https://feeds.example/a'].map(http.mediaUrl)
  expect(urls).toEqual([`${ACCOUNTS}/auth/v1/otp`, '/relay?url=https%3A%2F%2Ffeeds.example%2Fa'])
})

it('accepts a short response of the account service that was longer when compressed', async () => {
  // Browsers hide the `content-encoding` of cross-origin responses.
  const packed = new Response('[]', { headers: { 'content-length': '22' } })
  Object.defineProperty(packed, 'type', { value: 'cors' })
  vi.stubGlobal('fetch', async () => packed)
  const response = await http.fetch(`${ACCOUNTS}/rest/v1/items`)
  expect(await response.json()).toEqual([])
})
