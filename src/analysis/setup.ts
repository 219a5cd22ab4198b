import { isRecord } from '@/core/is-record'
import { studyingJapanese } from '@/core/lang/current'
import { assets } from '@/platform/assets'
import { inSteps } from '@/platform/in-steps'
import { DICTIONARIES } from './fetch-dictionaries'
import { fixReadings } from './readings'
import { compileRules, type RuleSet, toRuleSet } from './rules/engine/compile'
import { bundledChecks, bundledNotes, joinRules } from './rules/rules-file'
import { readBundledDictionaryFile } from './tokenizer/dictionary-files'
import { configureTokenizer } from './tokenizer/service'

/** Lets the tokenizer read its dictionary from the app's own files, and has the rules ready soon. */
export function initCore(): void {
  configureTokenizer({ readFile: readBundledDictionaryFile, fixReadings })
  if (studyingJapanese()) void bundledRules()
}

let rules: Promise<RuleSet> | undefined

async function compileBundled(): Promise<RuleSet> {
  const file = joinRules(bundledChecks(), bundledNotes())
  return toRuleSet(file, await inSteps(compileRules(file)))
}

export function bundledRules(): Promise<RuleSet> {
  rules ??= compileBundled()
  return rules
}

/** A word list that comes with the app, in JSON. */
export type WordList<T> = { entries: Record<string, T> }

function assetOf(path: string): number {
  const asset = Object.hasOwn(DICTIONARIES, path) ? DICTIONARIES[path] : undefined
  if (!asset) throw new Error(`安装包里没有这份词表：${path}`)
  return asset()
}

export const readBundledBytes = async (path: string): Promise<Uint8Array> =>
  assets.readBytes(assetOf(path))

export const readBundledJson = async (path: string): Promise<unknown> =>
  JSON.parse(await assets.readText(assetOf(path)))

const isWordList = <T>(value: unknown): value is WordList<T> =>
  isRecord(value) && isRecord(value.entries)

/**
 * A function that gives what is read when it is first needed. It gives null when reading fails,
 * and tries again at its next call.
 */
export function loadOnce<T>(failText: string, read: () => Promise<T>): () => Promise<T | null> {
  let kept: Promise<T | null> | null = null
  return () => {
    // Behind the call itself, which may come while a screen is being drawn.
    kept ??= Promise.resolve()
      .then(read)
      .catch(error => {
        kept = null
        console.warn(`[Tavolin] ${failText}：`, error)
        return null
      })
    return kept
  }
}

/** The same for the entries of a word list. */
export const loadEntries = <T>(
  path: string,
  failText: string,
  read: (path: string) => Promise<unknown>,
  onLoad?: (list: WordList<T>) => void,
): (() => Promise<Record<string, T> | null>) =>
  loadOnce(failText, async () => {
    const list = await read(path)
    if (!isWordList<T>(list)) throw new Error('文件里没有 entries')
    onLoad?.(list)
    return list.entries
  })

/** What katakana words are in English. */
export const getKataEn = loadEntries<string>(
  '/dict/kata-en.dat',
  '片假名表读取失败，这次不显示片假名的英文',
  readBundledJson,
)
