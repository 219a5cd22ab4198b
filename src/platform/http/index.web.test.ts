import { expect, it, vi } from 'vitest'

it('asks a hosted account service itself, and all others through the relay', async () => {
  vi.stubEnv('EXPO_PUBLIC_ACCOUNT_URL', 'https://accounts.example/base')
  vi.stubGlobal('location', new URL('https://app.example/'))
  const { http } = await import('.')
  const asked = ['https://accounts.example/auth/v1/otp', 'https://feeds.example/a'].map(
    http.mediaUrl,
  )
  expect(asked).toEqual([
    'https://accounts.example/auth/v1/otp',
    '/relay?url=https%3A%2F%2Ffeeds.example%2Fa',
  ])
})
