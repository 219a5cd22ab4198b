// Records which lists the dictionaries were last made from: npx tsx scripts/lists.ts
// `npm run dictionaries` runs it at the end.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { fingerprint } from './steps/fingerprint.mjs'

const folder = fileURLToPath(new URL('.', import.meta.url))
const recordFile = fileURLToPath(new URL('../assets/dict/made-from.txt', import.meta.url))

/** Lists that don't go into the dictionaries: make-compounds.ts turns this one into code. */
const OTHERS = ['compound-words.txt']

export const currentFingerprint = (): string =>
  fingerprint(
    readdirSync(folder, { recursive: true })
      .map(String)
      .filter(name => name.endsWith('.txt') && !OTHERS.includes(name))
      .sort()
      .map(name => `scripts/${name}`),
  )

export const recordedFingerprint = (): string => readFileSync(recordFile, 'utf8').trim()

if (process.argv[1] === fileURLToPath(import.meta.url))
  writeFileSync(recordFile, `${currentFingerprint()}\n`)
