import { readFileSync } from 'node:fs'

const readLines = (name: string) =>
  readFileSync(new URL(name, import.meta.url), 'utf8')
    .trim()
    .split('\n')

/** Reads lines such as "懸念|けねん：担心、忧虑". */
export const readList = (
  name: 'common-words.txt' | 'endings.txt' | 'rare-words.txt' | 'words.txt',
) =>
  readLines(name).map(line => {
    const [word = '', glosses = ''] = line.split('：')
    // "穿（鞋、裤子）" is one.
    return { word, glosses: glosses.split(/、(?![^（]*）)/) }
  })

const USES = ['verbs', 'adjectives', 'particles', 'others']

/** Reads the lists in uses/, whose README explains them. */
export const readUses = () =>
  USES.flatMap(name => readLines(`uses/${name}.txt`))
    .filter(line => line !== '' && !line.startsWith('#'))
    .map(line => {
      const at = line.indexOf(' [')
      return { forms: line.slice(0, at).split(' '), use: line.slice(at + 1) }
    })
