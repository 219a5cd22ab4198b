import { expect, it } from 'vitest'
import { createHttpFetch } from '@/platform/http/exchange'
import { createService } from './service'

it('switches to the mirror when the first URL is unreachable, and back', async () => {
  let down = ''
  const requests: string[] = []
  const fetch = createHttpFetch(async url => {
    requests.push(new URL(url).host)
    if (url.startsWith(down || 'none')) throw new Error('unreachable')
    return { status: 200, headers: new Headers(), url, body: new Response('{}').body }
  })
  const [url, mirrorUrl] = ['https://main.example', 'https://mirror.example']
  const service = createService(fetch, { url, mirrorUrl, anonKey: '' })
  const isViaMirror = async () => {
    await service.call('GET', '/auth/v1/settings')
    return service.isViaMirror()
  }
  expect(await isViaMirror()).toBe(false)
  down = url
  expect([await isViaMirror(), await isViaMirror()]).toEqual([true, true])
  down = mirrorUrl
  expect(await isViaMirror()).toBe(false)
  const hosts = requests.map(host => host.replace('.example', ''))
  expect(hosts).toEqual(['main', 'main', 'mirror', 'mirror', 'mirror', 'main'])
})
