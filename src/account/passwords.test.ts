import { expect, it } from 'vitest'
import { passwordProblem } from './passwords'

it.each([
  ['马马马马马马马', '密码至少 8 位'],
  ['马马马马马马马马', null],
  ['a'.repeat(72), null],
  ['a'.repeat(73), '密码太长，换个短一点的'],
  ['马'.repeat(25), '密码太长，换个短一点的'],
])('checks the password %s', (password, problem) => {
  expect(passwordProblem(password)).toBe(problem)
})
