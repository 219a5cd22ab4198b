import type { LoadConverter } from './converter'
import { createEnConverter } from './table-converter'

// Each `import` is a file of its own, which only readers of that language fetch.
export const loadConverter: LoadConverter = async (lang, register) => {
  switch (lang) {
    case 'zh-Hant': {
      const { toHant } = await import('./to-hant')
      return register(toHant)
    }
    case 'en': {
      const { enTable1 } = await import('@/strings/en/table1')
      return register(createEnConverter([enTable1]))
    }
  }
}
