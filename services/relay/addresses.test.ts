import os from 'node:os'
import { afterEach, expect, it, vi } from 'vitest'
import { isPublicAddress } from './addresses'

afterEach(() => vi.restoreAllMocks())

it.each([
  ['93.184.215.14', true],
  ['2606:2800:21f:cb07:6820:80da:af6b:8b2c', true],
  ['::ffff:93.184.215.14', true],
  ['0.0.0.0', false],
  ['10.1.2.3', false],
  ['100.64.0.1', false],
  ['127.8.8.8', false],
  ['169.254.169.254', false],
  ['168.63.129.16', false],
  ['172.31.0.1', false],
  ['192.168.1.1', false],
  ['198.18.0.1', false],
  ['224.0.0.251', false],
  ['255.255.255.255', false],
  ['::', false],
  ['::1', false],
  ['::127.0.0.1', false],
  ['::ffff:10.0.0.1', false],
  ['64:ff9b::7f00:1', false],
  ['2002:7f00:1::', false],
  ['fd12:3456::1', false],
  ['fe80::1%eth0', false],
  ['ff02::fb', false],
])('%s is public: %s', (address, isPublic) => {
  expect(isPublicAddress(address)).toBe(isPublic)
})

it.each([
  ['2606:2800:21f:cb07::1', false],
  ['2606:2800:21f:cb08::1', true],
  ['93.184.215.14', false],
  ['93.184.215.15', true],
])('if this machine has public addresses, %s counts as public: %s', (address, isPublic) => {
  const rest = { netmask: '', mac: '', internal: false }
  vi.spyOn(os, 'networkInterfaces').mockReturnValue({
    eth0: [
      { ...rest, family: 'IPv4', address: '93.184.215.14', cidr: '93.184.215.14/24' },
      {
        ...rest,
        family: 'IPv6',
        address: '2606:2800:21f:cb07::2',
        cidr: '2606:2800:21f:cb07::2/64',
        scopeid: 0,
      },
    ],
  })
  expect(isPublicAddress(address)).toBe(isPublic)
})
