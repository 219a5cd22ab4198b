import { expect, it } from 'vitest'
import { rtfToText } from './rtf'

it.each([
  ['Hello\\par World', 'Hello\n\nWorld'],
  ['one\\line two\\tab three\\\nfour', 'one\ntwo three\n\nfour'],
  ["caf\\'e9", 'café'],
  ["\\ansicpg932 \\'82\\'a0", 'あ'],
  ['\\u8364?5', '€5'],
  ['\\uc0\\u8364?5', '€?5'],
  ["{\\uc2\\u26085\\'93\\'fa\\u-255 x}y", '日！y'],
  ['\\u-10179?\\u-8703?', '😁'],
  ['{\\fonttbl{\\f0 Arial;}}{\\*\\hidden {x}}{\\field{\\fldinst X}{\\fldrslt link}}', 'link'],
  ['\\{1\\}\\~\\\\ a\\-b', '{1} \\ ab'],
  ['{\\info x}}{y', 'y'],
  ["\\'zz\\'4", ''],
])('reads %j', (body, text) => {
  expect(rtfToText(`{\\rtf1\\ansi ${body}}`)).toBe(text)
})
