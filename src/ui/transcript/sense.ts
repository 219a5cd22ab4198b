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

/** Some analyses bring the tokens, or the weights, that their blocks were made of. */
export type GroupedAnalysis = Pick<CueAnalysis, 'blocks' | 'groups'> & {
  tokens?: readonly unknown[]
  weights?: readonly number[]
}

/** Whose phrases a line is cut into here; null for a language whose words tell them. */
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

/** Each step of the highlight draws the line anew. */
const known = new WeakMap<GroupedAnalysis, { kind: Kind; groups: SenseGroups | null }>()

/** The phrase that each block of a line belongs to, as it is heard. */
export function groupsFor(analysis: GroupedAnalysis, traditional = false): SenseGroups | null {
  if (analysis.groups) return analysis.groups
  const kind = kindOf(analysis, traditional)
  if (!kind) return null
  const last = known.get(analysis)
  if (last?.kind === kind) return last.groups
  const groups = findGroups(analysis, kind)
  known.set(analysis, { kind, groups })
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
