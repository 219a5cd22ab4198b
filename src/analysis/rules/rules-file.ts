// A rules file is split into the checks, which matching needs, and the notes, which explain a hit
// to learners.

import manifest from './builtin/manifest.json'
import rulesFile from './builtin/rules.json'
import { RULES_ENGINE, type Rule, type RuleNote, type RulesFile, type RuleVariant } from './types'

const VARIANT_TEXTS = ['written', 'mean', 'origin', 'feel', 'ex'] as const
const RULE_TEXTS = [...VARIANT_TEXTS, 'writtenMap'] as const
const SUBTEXT_TEXTS = ['gist', 'scene', 'listen', 'reply'] as const

/** @internal */
export const NOTE_KEYS = [...RULE_TEXTS, ...SUBTEXT_TEXTS, '_note', '_about'] as const

export type RuleNotes = Record<string, RuleNote>

type Variants<T> = { [name in keyof NonNullable<Rule['variants']>]?: T }

function pick<T extends object, K extends keyof T>(record: T, keys: readonly K[]): Pick<T, K> {
  const present = keys.filter(key => record[key] !== undefined)
  return Object.fromEntries(present.map(key => [key, record[key]])) as Pick<T, K>
}

const isEmpty = (record: object) => Object.keys(record).length === 0

const mapVariants = <T>(variants: Variants<RuleVariant>, change: (variant: RuleVariant) => T) =>
  Object.fromEntries(
    Object.entries(variants).map(([name, variant]) => [name, change(variant)]),
  ) as Variants<T>

function checkOf(rule: Rule): Rule {
  const { written, writtenMap, mean, origin, feel, ex, _note, ...check } = rule
  return {
    ...check,
    ...(rule.variants && {
      variants: mapVariants(rule.variants, variant => pick(variant, ['toLabel'])),
    }),
    ...(rule.subtext && { subtext: pick(rule.subtext, ['priority']) }),
  }
}

function noteOf(rule: Rule): RuleNote {
  const variants = Object.entries(rule.variants ?? {})
    .map(([name, variant]) => [name, pick(variant, VARIANT_TEXTS)] as const)
    .filter(([, texts]) => !isEmpty(texts))
  const subtext = pick(rule.subtext ?? {}, SUBTEXT_TEXTS)
  return {
    ...pick(rule, RULE_TEXTS),
    ...(variants.length > 0 && { variants: Object.fromEntries(variants) }),
    ...(!isEmpty(subtext) && { subtext }),
  }
}

export function splitRules(file: RulesFile): { checks: RulesFile; notes: RuleNotes } {
  const { _about, rules = [], ...rest } = file
  const notes = rules.map(rule => [rule.id, noteOf(rule)] as const)
  return {
    checks: {
      ...rest,
      version: file.version ?? RULES_ENGINE,
      ...(file.styleRules && { styleRules: file.styleRules.map(({ _note, ...rule }) => rule) }),
      rules: rules.map(checkOf),
    },
    notes: Object.fromEntries(notes.filter(([, note]) => !isEmpty(note))),
  }
}

function joinRule(rule: Rule, note: RuleNote | undefined): Rule {
  if (!note) return { ...rule }
  const { variants, subtext, ...texts } = note
  const names = Object.keys({ ...rule.variants, ...variants }) as (keyof Variants<unknown>)[]
  return {
    ...rule,
    ...texts,
    ...(names.length > 0 && {
      variants: Object.fromEntries(
        names.map(name => [name, { ...rule.variants?.[name], ...variants?.[name] }]),
      ),
    }),
    ...(subtext && { subtext: { ...rule.subtext, ...subtext } }),
  }
}

export const joinRules = (checks: RulesFile, notes: RuleNotes): RulesFile => ({
  ...checks,
  rules: (checks.rules ?? []).map(rule => joinRule(rule, notes[rule.id])),
})

/** The edition of the built-in rules. */
export const BUNDLED = pick(manifest, ['rev', 'engine', 'publishedAt', 'summary'])

let halves: ReturnType<typeof splitRules> | undefined

function bundledHalves() {
  halves ??= splitRules(rulesFile as RulesFile)
  return halves
}

export const bundledChecks = () => bundledHalves().checks

export const bundledNotes = () => bundledHalves().notes
