import { expect, it } from 'vitest'
import { NATIVE_LANG_OPTIONS, STUDY_LANG_OPTIONS, UI_LANG_OPTIONS } from '@/core/lang/options'
import { langIconKey, langIconSvg } from './lang-icons'

it.each([
  ['zh-TW', 'zh-Hant'],
  ['zh-hk', 'zh-Hant'],
  ['ZH-HANT', 'zh-Hant'],
  ['zh-CN', 'zh-Hans'],
  ['zh_TW', 'zh-Hans'],
  ['pt-BR', 'pt'],
  [' ja ', 'ja'],
  ['JA', 'ja'],
  ['auto', null],
  ['', null],
  [undefined, null],
])('%j has the badge of %j', (code, key) => {
  expect(langIconKey(code)).toBe(key)
})

it('every language in the settings has a badge', () => {
  const all = [...STUDY_LANG_OPTIONS, ...NATIVE_LANG_OPTIONS, ...UI_LANG_OPTIONS]
  expect(all.filter(({ id }) => !langIconKey(id)).map(({ id }) => id)).toEqual(['auto'])
})

it('badges on a light surface have tinted accents', () => {
  const colorsOf = (code: string) => langIconSvg(code, 24, { on: 'light' })?.match(/#[\da-f]{6}/g)
  expect(colorsOf('ja')).toEqual(
    expect.arrayContaining(['#bc3146', '#a82236', '#781726', '#ecc8ce']),
  )
  expect(colorsOf('es')).toEqual(expect.arrayContaining(['#eab837', '#d4412a']))
})

it('badges have unique ids, and are at least 8 pixels wide', () => {
  const [one, other] = [langIconSvg('ja', 3), langIconSvg('ja', 23.6)]
  const idsOf = (svg: string | null) => svg?.match(/id="[^"]+"/g) ?? []
  expect(new Set([...idsOf(one), ...idsOf(other)]).size).toBe(4)
  expect(one).toContain('width="8"')
  expect(other).toContain('width="24"')
})
