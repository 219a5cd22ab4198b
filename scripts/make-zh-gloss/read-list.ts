import { readFileSync } from 'node:fs'
import { usesOfIdioms } from './idioms'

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

const USES = ['verb-endings', 'verbs', 'adjectives', 'particles', 'others', 'whole-words']

const readRows = (name: string) =>
  readLines(`uses/${name}.txt`).filter(line => line !== '' && !line.startsWith('#'))

/** 「＿わけ＿に＿は＿いか」 has four words, and says the same of each. */
function usesOfPhrase(row: string) {
  const [place = '', chinese] = row.split('：')
  return [...place.matchAll(/＿(?:\(\?:(.+?)\)|([ぁ-ヶー一-龥々]+))/g)].map(word => {
    const before = place.slice(0, word.index)
    const after = place.slice(word.index + word[0].length)
    return {
      forms: (word[1] ?? word[2]!).split('|'),
      use: `[] ${before.replaceAll('＿', '')}＿${after.replaceAll('＿', '')}：${chinese}`,
    }
  })
}

const classes = new Map(
  readLines('uses/classes.txt').map(line => line.split('：') as [name: string, words: string]),
)

/** {乗り物} stands for 電車|バス and all the others. */
const withClasses = (row: string) =>
  row.replace(/\{([^\d{}]+)\}/g, (_, name: string) => {
    const words = classes.get(name)
    if (!words) throw new Error(`classes.txt has no ${name}: ${row}`)
    return `(?:${words})`
  })

/** ＃天 of 三日 is 三天, and of 二日 两天. */
function withNumber(use: string, [number = '']: string) {
  return use.replace('第＃', `第${number}`).replace('＃', number === '二' ? '两' : number)
}

/** Reads the lists in uses/, whose README explains them. */
export const readUses = () => [
  ...readRows('phrases').flatMap(usesOfPhrase),
  ...usesOfIdioms(readRows('idioms')).map(({ forms, use }) => ({ forms, use: withClasses(use) })),
  ...USES.flatMap(readRows).flatMap(line => {
    const at = line.indexOf(' [')
    const use = withClasses(line.slice(at + 1))
    const forms = line.slice(0, at).split(' ')
    return forms.map(form => ({ forms: [form], use: withNumber(use, form) }))
  }),
]
