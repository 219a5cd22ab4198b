import { expect, it } from 'vitest'
import { gateTexts } from './gate-texts'

const USE = { kind: 'use' } as const
const SUBSCRIBE = { kind: 'subscribe', sourceKey: 'rss:a' } as const

it.each([
  ['new', USE, '登录后开始使用', '登录后显示读音、中文和口语点'],
  ['returning', USE, '登录后开始使用', '登录后显示读音、中文和口语点'],
  ['unverified', USE, '已经 7 天没连上服务器', '已经 7 天没连上 Tavolin 的服务器，联网后自动恢复'],
  ['expired', USE, '登录已过期', '登录已过期，重新登录后接着用'],
  ['expired', SUBSCRIBE, '登录已过期', '登录已过期，重新登录后接着用'],
  ['returning', SUBSCRIBE, '订阅要先登录', '订阅跟着账号走，服务器替你刷新'],
  ['unverified', null, '订阅要先登录', '订阅跟着账号走，服务器替你刷新'],
  [null, USE, '订阅要先登录', '订阅跟着账号走，服务器替你刷新'],
] as const)('tells a user who is %s and wants to %o: %s', (kind, request, title, line) => {
  const help = title === '订阅要先登录'
  expect(gateTexts(kind, request)).toEqual({ title, line, help })
})
