import { jaModel, Parser, thModel, zhHansModel, zhHantModel } from 'budoux'
import { blockWeight } from '@/analysis/block-timing'
import type { CueAnalysis } from '@/analysis/episode'
import { genericWeight } from '@/analysis/generic'
import {
  blockSource,
  breaksFromChunks,
  type SenseGroups,
  senseGroups,
} from '@/analysis/sense-groups'
import { captionLayout } from './caption-layout'

const MODELS = { ja: jaModel, th: thModel, 'zh-Hans': zhHansModel, 'zh-Hant': zhHantModel }

type Kind = keyof typeof MODELS

/** Some analyses include the tokens, or the weights, of their blocks. */
export type GroupedAnalysis = Pick<CueAnalysis, 'blocks' | 'groups'> & {
  tokens?: readonly unknown[]
  weights?: readonly number[]
}

/** Returns the BudouX model for a line's phrases; null if the language has spaces between words. */
export function kindOf({ blocks, tokens }: GroupedAnalysis, traditional: boolean): Kind | null {
  const has = (script: RegExp) => blocks.some(({ top }) => script.test(top))
  if (has(/\p{Script=Thai}/u)) return 'th'
  if (tokens?.length) return 'ja'
  const { gap } = captionLayout(blocks)
  if (gap === 'ja') return 'ja'
  if (gap !== 'tight' || !has(/\p{Script=Han}/u)) return null
  return traditional ? 'zh-Hant' : 'zh-Hans'
}

const parsers = new Map<Kind, Parser>()

function parserOf(kind: Kind): Parser {
  const parser = parsers.get(kind) ?? new Parser(MODELS[kind])
  parsers.set(kind, parser)
  return parser
}

/** Cache, because the line re-renders with each step of the highlight. */
const cache = new WeakMap<GroupedAnalysis, { kind: Kind; groups: SenseGroups | null }>()

/** Returns the number of the spoken phrase that each block belongs to. */
export function groupsFor(analysis: GroupedAnalysis, traditional = false): SenseGroups | null {
  if (analysis.groups) return analysis.groups
  const kind = kindOf(analysis, traditional)
  if (!kind) return null
  const last = cache.get(analysis)
  if (last?.kind === kind) return last.groups
  const groups = findGroups(analysis, kind)
  cache.set(analysis, { kind, groups })
  return groups
}

function findGroups({ blocks, weights }: GroupedAnalysis, kind: Kind): SenseGroups | null {
  try {
    const line = blocks.map(blockSource).join('')
    const weightOf = (block: (typeof blocks)[number]) =>
      kind === 'th' ? genericWeight(block, 'th') : blockWeight(block)
    return senseGroups(blocks, {
      lang: kind === 'ja' || kind === 'th' ? kind : 'zh',
      weights: weights ?? blocks.map(weightOf),
      breaks: breaksFromChunks(blocks, parserOf(kind).parse(line)),
    })
  } catch (error) {
    console.warn('[Tavolin] 这句没切成意群：', error)
    return null
  }
}
