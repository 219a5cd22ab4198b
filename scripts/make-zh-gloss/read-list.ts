import { readFileSync } from 'node:fs'

/** Reads lines such as "懸念|けねん：担心、忧虑". */
export const readList = (name: 'common-words.txt' | 'endings.txt' | 'words.txt') =>
  readFileSync(new URL(name, import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map(line => {
      const [word = '', glosses = ''] = line.split('：')
      // "穿（鞋、裤子）" is one.
      return { word, glosses: glosses.split(/、(?![^（]*）)/) }
    })
