import type { LoadConverter } from './converter'
import { createEnConverter } from './table-converter'

// A `require` inside a function runs when it is reached: the app starts without reading any of
// these texts, and later reads only those of the language it shows.
export const loadConverter: LoadConverter = async (lang, register) => {
  switch (lang) {
    case 'zh-Hant': {
      const { toHant }: typeof import('./to-hant') = require('./to-hant')
      return register(toHant)
    }
    case 'en': {
      const { enTable1 }: typeof import('@/strings/en/table1') = require('@/strings/en/table1')
      return register(createEnConverter([enTable1]))
    }
  }
}
