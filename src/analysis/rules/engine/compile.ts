import type {
  Rule,
  RuleCategory,
  RuleGuard,
  RulesFile,
  RuleUnit,
  StyleRule,
  StyleTagDef,
} from '../form'
import { indexRules, type RuleIndex } from './rule-index'

/** Keeps a search position, which every search sets anew. */
type GlobalRegExp = RegExp

type GuardPattern = 'lemmaRe' | 'prevLemmaNot' | 'nextLemmaNot' | 'textNot'

export type CompiledGuard = Omit<RuleGuard, GuardPattern> & { [key in GuardPattern]?: RegExp }

type Compiled = {
  exclude: GlobalRegExp | null
  guard: CompiledGuard | null
  unit: RuleUnit
}

export type CompiledRule = Omit<Rule, 're' | keyof Compiled> & Compiled & { re: GlobalRegExp }

export type CompiledStyleRule = Omit<
  StyleRule,
  're' | 'tokenTextNot' | 'tokenAfter' | keyof Compiled
> &
  Compiled & {
    re: GlobalRegExp | null
    tokenTextNot: RegExp | null
    /** Tests the beginning of a text. */
    tokenAfter: RegExp | null
  }

export type RuleSet = {
  categories: Record<string, RuleCategory>
  styleGroups: Record<string, string>
  styleTags: Record<string, StyleTagDef>
  styleFromHits: Record<string, string>
  rules: RuleIndex
  subtextRules: RuleIndex
  styleRules: CompiledStyleRule[]
  interjections: GlobalRegExp | null
}

const MAX_PASSES = 5

export function expandMacros(pattern: string, macros: Record<string, string>): string {
  let text = pattern
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    const expanded = text.replace(/\{([A-Z_]+)\}/g, (reference, name) =>
      Object.hasOwn(macros, name) ? (macros[name] ?? reference) : reference,
    )
    if (expanded === text) return text
    text = expanded
  }
  return text
}

/** Throws when a pattern is no regular expression. */
export function compile(file: RulesFile | Rule[]): RuleSet {
  const {
    rules = [],
    macros = {},
    categories = {},
    styleGroups = {},
    styleTags = {},
    styleFromHits = {},
    styleRules = [],
    interjections,
  }: RulesFile = Array.isArray(file) ? { rules: file } : file

  const toRegExp = (pattern: string, flags = '') => new RegExp(expandMacros(pattern, macros), flags)

  const optional = (pattern: string | undefined, flags?: string) =>
    pattern === undefined ? null : toRegExp(pattern, flags)

  function compileGuard(guard: RuleGuard): CompiledGuard {
    const { lemmaRe, prevLemmaNot, nextLemmaNot, textNot, ...tests } = guard
    return {
      ...tests,
      ...(lemmaRe !== undefined && { lemmaRe: new RegExp(lemmaRe) }),
      ...(prevLemmaNot !== undefined && { prevLemmaNot: toRegExp(prevLemmaNot) }),
      ...(nextLemmaNot !== undefined && { nextLemmaNot: toRegExp(nextLemmaNot) }),
      ...(textNot !== undefined && { textNot: toRegExp(textNot) }),
    }
  }

  const compiled = rules
    .filter(rule => !rule.retired)
    .map((rule): CompiledRule => {
      if (typeof rule.re !== 'string') throw new Error(`the rule ${rule.id} has no pattern`)
      return {
        ...rule,
        re: toRegExp(rule.re, 'g'),
        exclude: optional(rule.exclude, 'g'),
        guard: rule.guard ? compileGuard(rule.guard) : null,
        unit: rule.unit ?? categories[rule.cat ?? '']?.unit ?? 'word',
      }
    })

  return {
    categories,
    styleGroups,
    styleTags,
    styleFromHits,
    rules: indexRules(compiled.filter(rule => rule.cat !== 'subtext')),
    subtextRules: indexRules(compiled.filter(rule => rule.cat === 'subtext')),
    styleRules: styleRules.map(rule => ({
      ...rule,
      re: optional(rule.re, 'g'),
      exclude: optional(rule.exclude, 'g'),
      guard: rule.guard ? compileGuard(rule.guard) : null,
      unit: rule.unit ?? 'word',
      tokenTextNot: rule.tokenTextNot === undefined ? null : new RegExp(rule.tokenTextNot),
      tokenAfter: rule.tokenAfter === undefined ? null : toRegExp(`^(?:${rule.tokenAfter})`),
    })),
    interjections: optional(interjections, 'g'),
  }
}
