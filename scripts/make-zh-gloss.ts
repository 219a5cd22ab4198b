// Makes assets/dict/zh-gloss.dat, what Japanese words are in Chinese, from two lists of our own:
// common-words.txt has the words of everyday talk in all their forms, words.txt the others.
// npx tsx scripts/make-zh-gloss.ts
import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const target = fileURLToPath(new URL('../assets/dict/zh-gloss.dat', import.meta.url))

/** "懸念|けねん：担心、忧虑" */
const readList = (name: string) =>
  readFileSync(new URL(`make-zh-gloss/${name}`, import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map(line => {
      const [word = '', glosses = ''] = line.split('：')
      return { word, glosses: glosses.split('、') }
    })

const entries: Record<string, string[]> = {}

const words = readList('words.txt').map(({ word, glosses }) => {
  const [forms = '', reading = ''] = word.split('|')
  return { forms: forms.split(' '), reading, glosses }
})
const timesSeen = new Map<string, number>()
for (const { forms, reading } of words)
  for (const form of new Set([...forms, reading]))
    timesSeen.set(form, (timesSeen.get(form) ?? 0) + 1)
const isAlone = (form: string) => timesSeen.get(form) === 1
for (const { forms, reading, glosses } of words) {
  for (const form of forms) entries[isAlone(form) ? form : `${form}|${reading}`] = glosses
  // Short ones can be parts of anything.
  if (reading.length > 2 && isAlone(reading)) entries[reading] = glosses
}

// In kana several words can look the same.
const everyday: typeof entries = {}
for (const { word, glosses } of readList('common-words.txt'))
  for (const form of word.split(' ')) everyday[form] = [...(everyday[form] ?? []), ...glosses]
Object.assign(entries, everyday)

const sorted = Object.entries(entries).sort(([a], [b]) => (a < b ? -1 : 1))
writeFileSync(target, `${JSON.stringify({ entries: Object.fromEntries(sorted) })}\n`)
console.log(`${target}: ${sorted.length} words`)
